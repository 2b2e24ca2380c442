import type { PedidoVenta } from '@tillora/common/sales/pedidoVenta'
import { ref } from 'vue'
import { openWrites, type ErpCall } from '@/composables/useErpCall'
import { changeSince } from '@/js/common/erp/onNow'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { shownDialog } from '@/js/common/feedback/dialogs'
import { t } from '@/js/i18n'
import { useAppOrdersStore } from '@/js/stores/appOrders'
import { changedHere } from './changedHere'
import { subjectOf, summaryOf } from './pedido'
import { hasUnsavedChanges, pedidoInHand, refreshed, type PedidoInHand } from './pedidoInHand'
import { fetchSaved } from './pedidoInErp'

/** Whichever page shows this order leaves it: the one that has sent the deletion may be gone. */
export const deletedId = ref<number | null>(null)

const hasUnansweredSave = ({ Id }: PedidoVenta) =>
  openWrites('pedidoVenta', subjectOf(Id)).some(({ stage }) => stage !== 'waiting')

/** What the changes made here rest on. After a lost reply it may have changed by that alone, which the save asks about. */
export function basisOf(hand: PedidoInHand) {
  const shown = hand.orderFromErp ?? hand.actualOrder
  return { shown, judgedBy: hasUnansweredSave(hand.actualOrder) ? () => ({}) : changedHere(hand, shown) }
}

/** Brings the order in hand to what the ERP has, with all that has been entered. Gives whether it is there. */
export async function refreshPedido(read: ErpCall['read']) {
  const store = useAppOrdersStore()
  const { workKey } = store
  const known = store.savedOrder ?? store.actualOrder
  if (!known || (!known.Id && !store.savedOrder)) return false
  // Its new lines would show twice: the next save asks about them.
  if (!store.savedOrder && known.lineasPedidoVenta.some(({ Id }) => !Id) && hasUnansweredSave(known))
    return false
  const now = await read(() => fetchSaved(known), { preloader: t('common.updatingInformation') })
  const hand = pedidoInHand()
  if (now === undefined || !hand || store.workKey !== workKey) return false
  if (!now) {
    // An open dialog has told it already.
    if (!shownDialog.value)
      BkNotification.Failure(t('commercialization.orderNotFound', { order: summaryOf(known) }))
    if (known.Id && !hasUnsavedChanges({ ...hand, initStateOrder: null })) deletedId.value = known.Id
    return false
  }

  const reason = hand.savedOrder ? undefined : changeSince(basisOf(hand), now)
  Object.assign(store, refreshed(hand, now))
  if (reason && !shownDialog.value) BkNotification.Alert(reason, t('common.warning'))
  return true
}
