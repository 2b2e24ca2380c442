/*
 * Gives access to the stored queue of location moves, to delete one or to send them all. Deleting
 * writes the shortened queue back, and sending goes through an ERP call under the subject `MOVES`.
 * That same subject is checked before a deletion, so the two do not cross.
 */
import { computed } from 'vue'
import { isLocked, reasonOf, tellStillWaiting, useErpCall } from '@/composables/useErpCall'
import { BkNotification, NOT_CANCELLABLE } from '@/js/common/feedback/BKNotificationSupport'
import { shieldUntilSeen } from '@/js/common/feedback/dialogs'
import { MOVES, sendPendingMoves } from '@/js/common/locationMoves/BkSynchronizationSupport'
import {
  guardarMovimientosDeAlmacenPendientes,
  obtenerMovimientosDeAlmacenPendientes,
} from '@/js/common/locationMoves/storedMoves'
import { t } from '@/js/i18n'
import { alertQueueNotSaved } from './useLocationMove'

/** The queue as it is stored, whoever changes it. */
export function usePendingMoves(onSynchronized: () => void) {
  const erp = useErpCall({ subject: MOVES })
  const movimientosPendientes = computed(obtenerMovimientosDeAlmacenPendientes)

  function EliminarMovimientoPendiente(position: number) {
    if (isLocked(MOVES)) return tellStillWaiting()
    shieldUntilSeen() // The next move comes to lie under the finger.
    // Moves are told apart by their place in the stored order, counted from 0. Of three moves,
    // position 1 keeps those at 0 and 2; a position past the end keeps them all.
    const others = obtenerMovimientosDeAlmacenPendientes().filter((_, at) => at !== position)
    if (!guardarMovimientosDeAlmacenPendientes(others)) alertQueueNotSaved()
  }

  async function SincronizarMovimientosPendientes() {
    const respuesta = await erp.writeReply(sendPendingMoves, {
      what: t('production.locations.pendingMovementsPopup.title'),
      backText: NOT_CANCELLABLE,
    })
    if (!respuesta) return
    const notAll = t('production.locations.pendingMovementsPopup.sync.errorAlert.text')
    if (respuesta.Valor)
      BkNotification.Toast(t('production.locations.pendingMovementsPopup.sync.successToast.text'))
    else if (respuesta.resultados) BkNotification.Alert(notAll, t('common.error'))
    else return BkNotification.Alert(`${notAll}\n${reasonOf(respuesta)}`, t('common.error'))
    // Reached after full success and also when only some moves went through, since `resultados` is
    // there in both reports. A refusal without results has returned above with its reason.
    onSynchronized()
  }

  return { movimientosPendientes, EliminarMovimientoPendiente, SincronizarMovimientosPendientes }
}
