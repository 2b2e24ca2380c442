import type { PedidoVenta } from '@tillora/common/sales/pedidoVenta'
import { ref } from 'vue'
import { openWrites, type ErpCall } from '@/composables/useErpCall'
import { changeSince } from '@/js/common/erp/onNow'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { shownDialog } from '@/js/common/feedback/dialogs'
import { t } from '@/js/i18n'
import { useAppOrdersStore } from '@/js/stores/appOrders'
import { afterSave, changedHere, hasUnsavedChanges, subjectOf, summaryOf, withLocalWork } from './pedido'
import { fetchSaved } from './pedidoInErp'

/** Whichever page shows it leaves it: the one that has sent the deletion may be gone. */
export const deletedId = ref<number | null>(null)

/** What the changes made here rest on. After a lost reply it may have changed by that alone, which the save asks about. */
export function basisOf(pedido: PedidoVenta, changes: Partial<PedidoVenta>, shown: PedidoVenta) {
  const isUnanswered = openWrites('pedidoVenta', subjectOf(pedido.Id)).some(
    ({ stage }) => stage !== 'waiting',
  )
  return { shown, judgedBy: isUnanswered ? () => ({}) : changedHere(pedido, changes, shown) }
}

/** Brings the order in hand to what the ERP has, with all that has been entered. Gives whether it is there. */
export async function refreshPedido(read: ErpCall['read']) {
  const store = useAppOrdersStore()
  const { workKey } = store
  const known = store.savedOrder ?? store.actualOrder
  if (!known || (!known.Id && !store.savedOrder)) return false
  const fromErp = await read(() => fetchSaved(known), { preloader: t('common.updatingInformation') })
  const { actualOrder, orderChanges, savedOrder, orderFromErp } = store
  if (fromErp === undefined || !actualOrder || store.workKey !== workKey) return false
  if (!fromErp) {
    if (!shownDialog.value)
      // It has told it already.
      BkNotification.Failure(t('commercialization.orderNotFound', { order: summaryOf(known) }))
    if (known.Id && !hasUnsavedChanges(actualOrder, null, orderChanges)) deletedId.value = known.Id
    return false
  }

  const basis = basisOf(actualOrder, orderChanges, orderFromErp ?? fromErp)
  const reason = savedOrder ? undefined : changeSince(basis, fromErp)
  const next = savedOrder
    ? afterSave(savedOrder, fromErp, actualOrder, orderChanges)
    : { pedido: withLocalWork(fromErp, actualOrder, orderChanges, orderFromErp), changes: orderChanges }
  Object.assign(store, {
    actualOrder: next.pedido,
    orderChanges: next.changes,
    orderFromErp: fromErp,
    savedOrder: null,
  })
  if (reason && !shownDialog.value) BkNotification.Alert(reason, t('common.warning'))
  return true
}
