import { findRecord } from '@tillora/common/entidad'
import { ref } from 'vue'
import type { ErpCall } from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { shownDialog } from '@/js/common/feedback/dialogs'
import { t } from '@/js/i18n'
import { useAppOrdersStore } from '@/js/stores/appOrders'
import { afterSave, hasUnsavedChanges, summaryOf, withLocalWork } from './pedido'
import { fetchSaved } from './pedidoInErp'

/** Whichever page shows it leaves it: the one that has sent the deletion may be gone. */
export const deletedId = ref<number | null>(null)

/** A dialog that shows has told it already. */
const tell = (text: string) => void (shownDialog.value || BkNotification.Failure(text))

/** Brings the order in hand to what the ERP has, with all that has been entered. Gives whether it is there. */
export async function refreshPedido(read: ErpCall['read']) {
  const store = useAppOrdersStore()
  const { workKey } = store
  const known = store.savedOrder ?? store.actualOrder
  if (!known || (!known.Id && !store.savedOrder)) return false
  const fromErp = await read(() => fetchSaved(known), { preloader: t('common.updatingInformation') })
  const { actualOrder, orderChanges, savedOrder } = store
  if (fromErp === undefined || !actualOrder || store.workKey !== workKey) return false
  if (!fromErp) {
    tell(t('commercialization.orderNotFound', { order: summaryOf(known) }))
    if (known.Id && !hasUnsavedChanges(actualOrder, null, orderChanges)) deletedId.value = known.Id
    return false
  }

  const edited = actualOrder.lineasPedidoVenta.filter(({ Id, LineaEditada }) => Id && LineaEditada)
  const next = savedOrder
    ? afterSave(savedOrder, fromErp, actualOrder, orderChanges)
    : { pedido: withLocalWork(fromErp, actualOrder, orderChanges), changes: orderChanges }
  Object.assign(store, {
    actualOrder: next.pedido,
    orderChanges: next.changes,
    orderFromErp: fromErp,
    savedOrder: null,
  })
  if (!edited.every(linea => findRecord(fromErp.lineasPedidoVenta, linea)))
    tell(t('commercialization.editedLineIsGone'))
  return true
}
