import type { LineaPedidoVentaPicking } from '@tillora/common/traceability/picking'
import { ref, shallowRef } from 'vue'
import { confirmLeaving } from '@/composables/confirmLeaving'
import { isLocked, unansweredWrites, tellStillWaiting } from '@/composables/useErpCall'
import { usePage } from '@/js/common/pageStack'
import { t } from '@/js/i18n'
import { pickingSubject } from './reservations/infoPicking'
import type { PendingMovement } from './palletizing/movement'

/** What the panels of the picking page share. `isPreparing`: the palletizing card holds a movement. */
export function usePicking(isPreparing: () => boolean) {
  const { leave } = usePage()
  const conPedido = ref(true)
  const selectedOrderLine = shallowRef<LineaPedidoVentaPicking | null>(null)
  const enableManageReservation = ref(false)
  /** Prepared and not yet accepted by the ERP, oldest first. */
  const newDataTransfer = shallowRef<PendingMovement[]>([])

  function addMovement(movement: PendingMovement) {
    newDataTransfer.value = [...newDataTransfer.value, movement]
    enableManageReservation.value = false
  }

  function cancel() {
    enableManageReservation.value = false
    selectedOrderLine.value = null
    newDataTransfer.value = []
  }

  const placeShown = () => pickingSubject(selectedOrderLine.value?.LineaPedidoVenta.Id ?? 0)

  function mayDropWork() {
    const isSent = newDataTransfer.value.length > 0 && unansweredWrites('picking', placeShown()).length > 0
    return confirmLeaving(isSent, {
      title: t('commercialization.picking.transferNotSaved.title'),
      text: t('commercialization.picking.transferNotSaved.text'),
      ok: t('commercialization.picking.labels.discard'),
    })
  }

  const hasUnsentWork = () => isPreparing() || newDataTransfer.value.length > 0
  const mayLeave = () => !hasUnsentWork() || mayDropWork()

  async function onBackKey(event: Event) {
    if (!hasUnsentWork()) return
    event.preventDefault()
    if (await mayDropWork()) await leave()
  }

  /** An open palletizing card goes along to the work without an order, but not the other way. */
  async function chooseMode(withPedido: boolean) {
    const isSwitch = withPedido !== conPedido.value
    const losesWork = (isSwitch && newDataTransfer.value.length > 0) || (withPedido && isPreparing())
    // A posting that is still open may be done already.
    if (losesWork && isLocked(placeShown())) return tellStillWaiting()
    if (losesWork && !(await mayDropWork())) return

    if (withPedido) enableManageReservation.value = false
    if (!isSwitch) return
    conPedido.value = withPedido
    selectedOrderLine.value = null
    newDataTransfer.value = []
  }

  return {
    conPedido,
    selectedOrderLine,
    enableManageReservation,
    newDataTransfer,
    addMovement,
    cancel,
    chooseMode,
    mayLeave,
    onBackKey,
  }
}
