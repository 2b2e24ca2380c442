import { sameRecord } from '@tillora/common/entidad'
import type { LineaExpedicion, OrdenCarga } from '@tillora/common/sales/expedicion'
import { computed, reactive, ref, type Ref } from 'vue'
import {
  askIfDone,
  openWrites,
  useErpCall,
  type ErpCall,
  type ErpSteps,
  type Open,
} from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { usePage } from '@/js/common/pageStack'
import { t, withColon } from '@/js/i18n'
import { confirmLeaving } from '../confirmLeaving'
import { alerted } from '../erpFailure'
import type { ExpeditionKind } from '../expeditionKind'
import { isForSame } from '../loading/posiciones'
import { fetchOrden, numberOf, subjectOf } from '../ordenCarga'
import { filledUp, linesWithout, newOrden, summaryOf } from './draft'
import { arePalesLeft, refreshPending } from './palesLeft'
import { tellReadLate } from './tellReadLate'

export interface DraftProps {
  expeditionDocument?: OrdenCarga | null
  /** The lines are added to that order, which exists. */
  editable?: boolean
}

const newLinesOf = ({ Lineas }: OrdenCarga) => Lineas?.filter(({ Id }) => !Id) ?? []

/** Whether the order has got the new lines that were sent. Undefined when others may have added the like. */
function hasTaken(present: OrdenCarga | null, sent: OrdenCarga) {
  const added = present?.Lineas?.filter(linea => !sent.Lineas?.some(known => sameRecord(known, linea))) ?? []
  const wanted = newLinesOf(sent)
  const missing = linesWithout(wanted, added)
  if (missing.length === wanted.length) return false
  const areAsSent = wanted.every(({ Desglose, ...linea }) =>
    added.some(
      other => isForSame(other, { Desglose, ...linea }) && other.Desglose.length === Desglose.length,
    ),
  )
  return (!missing.length && areAsSent) || undefined
}

/** The lines that a page gathers, and their way into a new order or an existing one. */
export function useDraft({ expeditionDocument, editable }: DraftProps, kind: ExpeditionKind) {
  const { stack, isActive, leave } = usePage()
  const orden: OrdenCarga = reactive(expeditionDocument ?? newOrden())
  const subject = subjectOf(orden)
  const erp: ErpCall = useErpCall({ subject, reload: editable ? reload : undefined })
  const added = ref([]) as Ref<LineaExpedicion[]>
  /** The header page takes them off a new order once that is saved, also when the user is back here. */
  const drafted = computed({
    get: () => orden.Lineas ?? [],
    set: lineas => (orden.Lineas = lineas),
  })
  const lineas = editable ? added : drafted

  function toHeader(ready: LineaExpedicion[]) {
    drafted.value = ready
    return stack.open(kind.paths.header, { expeditionDocument: orden, returnToNoSalesOrder: !kind.conPedido })
  }

  /** Null when the order is gone, undefined when it cannot be read. */
  async function refresh({ read }: Pick<ErpCall, 'read'> = erp) {
    const present = await read(() => fetchOrden(orden))
    return present && Object.assign(orden, present)
  }

  async function goOnWith(sent: OrdenCarga, saved?: OrdenCarga) {
    Object.assign(orden, saved)
    tellReadLate(added.value, newLinesOf(sent))
    added.value = linesWithout(added.value, newLinesOf(sent))
    // Lines taken since then still wait for their save.
    if (isActive.value && !added.value.length)
      await stack.returnTo(kind.paths.document, { expeditionDocument: orden, reload: true })
    else BkNotification.Toast(t('commercialization.info.loadingOrderSaved', { order: numberOf(orden) }))
  }

  async function reload() {
    const present = await refresh()
    if (!present) return false
    // One that may still be answered is settled by its reply.
    const earlier = openWrites<OrdenCarga>('lineasCarga', subject).find(({ stage }) => stage !== 'givenUp')
    const isDone = earlier && hasTaken(present, earlier.sent)
    if (isDone) await goOnWith(earlier.sent)
    else await refreshPending(erp, subject, added.value)
    return !earlier || isDone !== undefined
  }

  async function addLines(steps: ErpSteps, ready: LineaExpedicion[]) {
    const before = added.value
    // The order is saved whole, and another tablet may have changed it.
    const now = await steps.onNow({ read: () => refresh(steps), shown: orden, judgedBy: () => ({}) })
    if (!now || !(await arePalesLeft(steps, subject, ready))) return
    if (added.value !== before) return // The late reply to an earlier try has taken its lines off.
    const lines = ready.map(linea => filledUp(linea))
    const withLines = () => ({ ...orden, Lineas: [...(orden.Lineas ?? []), ...lines] })

    async function decide(earlier: Open<OrdenCarga>) {
      const present = await refresh()
      if (present === undefined) return
      const isDone = hasTaken(present, earlier.sent)
      if (isDone) return 'done'
      const mayCome = isDone === undefined || earlier.stage === 'givenUp'
      return mayCome ? askIfDone(earlier, withLines()) : { send: withLines() }
    }

    await steps.write(kind.callSave, {
      ...alerted(kind.text('common.warning')),
      preloader: kind.text('commercialization.info.editingLoadingOrder'),
      counts: {
        as: 'lineasCarga',
        what: `${withColon(numberOf(orden))}\n${summaryOf(ready)}`,
        sent: withLines(),
        onDone: goOnWith,
        shownByReload: true,
        decide,
      },
    })
  }

  const addToOrden = (ready: LineaExpedicion[]) =>
    erp.operation(steps => addLines(steps, ready), {
      what: `${t('commercialization.common.addLines')} ${numberOf(orden)}`,
    })

  async function goBack() {
    if (!lineas.value.length || (await confirmLeaving(t('commercialization.notSaved.lines')))) await leave()
  }

  return { erp, lineas, goOn: editable ? addToOrden : toHeader, goBack }
}
