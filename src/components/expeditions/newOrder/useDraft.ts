import type { LineaExpedicion, OrdenCarga } from '@tillora/common/sales/expedicion'
import { computed, reactive, ref, type Ref } from 'vue'
import { confirmLeaving } from '@/composables/confirmLeaving'
import { byAlert, unansweredWrites, useErpCall, type ErpCall, type ErpSteps } from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { shieldUntilSeen } from '@/js/common/feedback/dialogs'
import { usePage } from '@/js/common/pageStack'
import { t, withColon } from '@/js/i18n'
import type { ExpeditionKind } from '../expeditionKind'
import { isForSame } from '../loading/posiciones'
import { notSaved } from '../notSaved'
import { fetchOrden, numberOf, subjectOf } from '../ordenCarga'
import { areLinesSent } from './areLinesSent'
import { filledUp, linesWithout, newOrden, summaryOf } from './draft'
import { arePalesLeft, refreshPending } from './palesLeft'
import { tellReadLate } from './tellReadLate'

export interface DraftProps {
  expeditionDocument?: OrdenCarga | null
  /** The lines are added to that order, which exists. */
  editable?: boolean
}

interface Sent {
  lineas: LineaExpedicion[]
  /** The ids of those that the order had by then. */
  before: LineaExpedicion['Id'][]
}

/**
 * Whether the order has got the new lines. Undefined when others may have added the like, or when the pallets may be in
 * a line that it had.
 */
function hasTaken(present: OrdenCarga | null, { lineas, before }: Sent) {
  const all = present?.Lineas ?? []
  const added = all.filter(({ Id }) => !before.includes(Id))
  const missing = linesWithout(lineas, added)
  if (missing.length === lineas.length)
    return linesWithout(lineas, all).length < lineas.length ? undefined : false
  const areAsSent = lineas.every(linea =>
    added.some(other => isForSame(other, linea) && other.Desglose.length === linea.Desglose.length),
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

  function remove(linea: LineaExpedicion) {
    shieldUntilSeen() // The next one comes to lie under the finger.
    lineas.value = lineas.value.filter(other => other !== linea)
  }

  function toHeader(ready: LineaExpedicion[]) {
    drafted.value = ready
    return stack.open(kind.paths.header, { expeditionDocument: orden, returnToNoSalesOrder: !kind.conPedido })
  }

  /** Null when the order is gone, undefined when it cannot be read. */
  async function refresh({ read }: Pick<ErpCall, 'read'> = erp) {
    const present = await read(() => fetchOrden(orden))
    return present && Object.assign(orden, present)
  }

  async function goOnWith({ lineas }: Sent) {
    tellReadLate(added.value, lineas)
    added.value = linesWithout(added.value, lineas)
    // Lines taken since then still wait for their save.
    if (isActive.value && !added.value.length)
      await stack.returnTo(kind.paths.document, { expeditionDocument: orden, reload: true })
    else BkNotification.Toast(t('commercialization.info.loadingOrderSaved', { order: numberOf(orden) }))
  }

  async function reload() {
    if (await refresh()) await refreshPending(erp, subject, added.value)
  }

  async function addLines(steps: ErpSteps<true>, sent: Sent) {
    // The order is saved whole, and another tablet may have changed it.
    const now = await steps.onNow({ read: () => refresh(steps) })
    if (!now || !(await arePalesLeft(steps, subject, sent.lineas))) return
    const present = orden.Lineas ?? []
    sent.before = present.map(({ Id }) => Id) // Kept with the tap, for when its reply is lost.
    return steps.write(() => kind.callSave({ ...orden, Lineas: [...present, ...sent.lineas] }), {
      ...byAlert(kind.text('common.warning')),
      preloader: kind.text('commercialization.info.editingLoadingOrder'),
    })
  }

  const addToOrden = (ready: LineaExpedicion[]) =>
    erp.operation(addLines, {
      counts: {
        as: 'lineasCarga',
        what: `${withColon(numberOf(orden))}\n${summaryOf(ready)}`,
        sent: { lineas: ready.map(linea => filledUp(linea)), before: [] },
        onDone: goOnWith,
        async look(sent) {
          const present = await refresh()
          return present === undefined ? undefined : hasTaken(present, sent)
        },
      },
    })

  async function goBack() {
    const isSent = editable ? unansweredWrites('lineasCarga', subject).length > 0 : areLinesSent(lineas.value)
    if (
      !lineas.value.length ||
      (await confirmLeaving(isSent, notSaved(t('commercialization.notSaved.lines'))))
    )
      await leave()
  }

  return { erp, lineas, remove, goOn: editable ? addToOrden : toHeader, goBack }
}
