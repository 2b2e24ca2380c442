/*
 * Looks up production parts from typed or scanned text and records when a worker starts and
 * finishes an intervention on one. Choosing a worker reads that worker's active parts and takes a
 * sole one at once; the part in turn gives the candidate lines and whether this worker is at work
 * on it. Starting and finishing take their ids from that state, write to the ERP and then clear
 * the choice for the next worker. The worker lives in the shared presence store, while part and
 * line belong to one call of the composable.
 */
import { findRecord, sameRecord } from '@tillora/common/entidad'
import type { ParteProduccion } from '@tillora/common/production/parte'
import type { Respuesta } from '@tillora/common/respuesta'
import type { LineaProduccion } from '@tillora/common/traceability/linea'
import type { Trabajador } from '@tillora/common/sujetos'
import { storeToRefs } from 'pinia'
import { computed, onScopeDispose, shallowRef } from 'vue'
import { refuseReading } from '@/components/common/reading/refuseReading'
import { numberText, workText } from '@/components/repairs/repairParts/partTexts'
import { toastConnectionFailed, useErpCall, type ErpCall, type ReadOptions } from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { t } from '@/js/i18n'
import { asListOrNone } from '@/js/services/asListOrNone'
import { callWorkerSearchText } from '@/js/services/presence/workers'
import {
  callActiveWorkerProductionPart,
  callFinishWorkerInterventionInProductionPart,
  callInitWorkerInterventionInProductionPart,
  callPartOfProductionText,
} from '@/js/services/production/parts'
import { usePresenceStore } from '@/js/stores/presence'

const FAILURE_MS = 10_000

const writing = (what: string, preloader: string, refused: string) => ({
  what,
  preloader,
  onRefused: ({ Mensaje }: Respuesta) => BkNotification.Failure(`${refused} ${Mensaje ?? ''}`, FAILURE_MS),
  tellFailure: toastConnectionFailed,
})

const describe = (action: string, { Serie, Numero }: ParteProduccion, { Sujeto }: Trabajador) =>
  workText(numberText(Serie, Numero), action, Sujeto?.NombreSujeto ?? '')

/** The next worker's card comes here too, while another one is chosen, who would then be at work on the next part. */
export async function findParts(text: string, isScanned: boolean) {
  if (!text) return null
  const [parts, workers] = await Promise.all([
    callPartOfProductionText(text),
    isScanned ? asListOrNone(callWorkerSearchText(text)) : [],
  ])
  // The whole text must equal the number or the code: "12" finds Numero 12 and not 120, which a
  // search may also return.
  const ofCode = parts.filter(({ Numero, Codigo }) => [`${Numero}`, Codigo].includes(text))
  if (ofCode.length) return isScanned ? ofCode : parts
  // A part's own number or code wins over a worker's, so a scan counts as a worker's card only
  // after no part has matched exactly.
  if (!workers.some(({ Codigo }) => Codigo === text)) return parts
  refuseReading(text, t('codeScanner.info.clearChoiceFirst'))
  return null
}

/** When a worker starts and stops working on a production part. */
export function useInterventions() {
  const { selectedWorker: worker } = storeToRefs(usePresenceStore())
  const part = shallowRef<ParteProduccion | null>(null)
  const line = shallowRef<LineaProduccion | null>(null)
  const erp: ErpCall = useErpCall({ subject: () => worker.value && `trabajador:${worker.value.Id}`, reload })
  let isLeft = false
  worker.value = null // The store keeps one over a restart, and whoever opens the page may be another.

  const lines = computed(() => part.value?.LineasProduccion?.map(entry => entry.LineaProduccion) ?? [])
  // Both the flag and the worker must match, so a colleague at work on the same part does not
  // count. Being computed, it is right as soon as worker or part has been assigned.
  const inProgress = computed(() =>
    part.value?.ParteProduccionReal?.Trabajadores?.find(
      ({ Trabajador, EnCurso }) => EnCurso && sameRecord(Trabajador, worker.value),
    ),
  )

  function choosePart(chosen: ParteProduccion | null) {
    erp.forget('activeParts')
    part.value = chosen
    // Needs the part to be set first, since inProgress and lines derive from it. The line of work
    // under way wins, then a sole line; with none or several it stays null and start does nothing.
    line.value = inProgress.value?.LineaProduccion ?? (lines.value.length === 1 ? lines.value[0]! : null)
  }

  async function readActiveParts({ Id }: Trabajador, options: ReadOptions) {
    const reply = await erp.read(() => callActiveWorkerProductionPart(Id), {
      latest: 'activeParts',
      ...options,
    })
    // An unanswered read stays undefined, while a reply that is no array counts as no active
    // parts. The difference matters in reload, which leaves the part alone on undefined but takes
    // an empty list to mean that the work has ended.
    if (reply !== undefined) return Array.isArray(reply) ? reply : []
  }

  async function chooseWorker(chosen: Trabajador | null) {
    worker.value = chosen
    choosePart(null)
    if (!chosen) return
    const parts = await readActiveParts(chosen, {
      preloader: t('interventions.querying'),
      backText: t('interventions.queryCancelled'),
      tellFailure: () => {},
    })
    if (parts?.length === 1) choosePart(parts[0]!)
  }

  /** The choices stay; only whether the worker is at work on the part may have changed. */
  async function reload() {
    const parts = worker.value && (await readActiveParts(worker.value, { background: true }))
    if (!parts || !part.value) return
    // A part that is no longer active stays chosen, but without its real production data, so
    // inProgress becomes undefined. A new object is needed because a shallowRef does not notice
    // changes inside the old one.
    part.value = findRecord(parts, part.value) ?? { ...part.value, ParteProduccionReal: null }
    line.value = inProgress.value?.LineaProduccion ?? line.value
  }

  /** Ready for the next worker, unless that one is chosen already, or the store now serves a newer page. */
  const clearIfStill = (served: Trabajador) =>
    !isLeft && sameRecord(served, worker.value) && chooseWorker(null)

  async function start() {
    // Captured before the write, because the refs may change while it is awaited and clearIfStill
    // has to compare with the worker who was served.
    const [who, what, where] = [worker.value, part.value, line.value]
    if (!who || !what || !where) return
    const done = await erp.writeAction(
      () => callInitWorkerInterventionInProductionPart(who.Id, what.Id, where.Id),
      writing(
        describe(t('interventions.start'), what, who),
        t('interventions.starting'),
        t('interventions.notStarted'),
      ),
    )
    if (!done) return
    BkNotification.Toast(`${t('interventions.started')} ${done.Mensaje ?? ''}`)
    await clearIfStill(who)
  }

  async function finish() {
    // No line is needed here, since the intervention's own Id tells what ends.
    const [who, what, intervention] = [worker.value, part.value, inProgress.value]
    if (!who || !what || !intervention) return
    const done = await erp.writeAction(
      () => callFinishWorkerInterventionInProductionPart(intervention.Id),
      writing(
        describe(t('interventions.finish'), what, who),
        t('interventions.finishing'),
        t('interventions.notFinished'),
      ),
    )
    if (!done) return
    BkNotification.Toast(`${t('interventions.finished')} ${done.Mensaje ?? ''}`, done.Mensaje ? 5000 : 2000)
    await clearIfStill(who)
  }

  onScopeDispose(() => {
    // A write may outlast the page, and its clearIfStill must then leave the store alone.
    isLeft = true
    worker.value = null
  })

  return { worker, part, line, lines, inProgress, chooseWorker, choosePart, start, finish }
}
