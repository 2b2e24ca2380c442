/*
 * Keeps stored location moves from being forgotten when the page closes. Going back either offers
 * to send them now or leaves at once, depending on whether moves wait and the device is online.
 * Unmounting schedules whatever still waits and releases the orientation.
 */
import { computed, onBeforeUnmount } from 'vue'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { confirm } from '@/js/common/feedback/confirm'
import { ProgramarSincronizacionDeCambiosDeUbicacionPendientes } from '@/js/common/locationMoves/BkSynchronizationSupport'
import { obtenerMovimientosDeAlmacenPendientes } from '@/js/common/locationMoves/storedMoves'
import { usePage } from '@/js/common/pageStack'
import { connectivity } from '@/js/device/connectivity'
import { orientation } from '@/js/device/orientation'
import { t } from '@/js/i18n'

/** Moves that still wait are sent later, however the page is left. Its own back button offers to send them now. */
export function useLocationLeave(syncNow: () => unknown) {
  const { leave } = usePage()
  const pendingCount = computed(() => obtenerMovimientosDeAlmacenPendientes().length)

  function leaveNow() {
    if (pendingCount.value) BkNotification.Toast(t('production.locations.closePage.willSyncWhenOnline'))
    return leave()
  }

  async function offerSync() {
    const isAccepted = await confirm({
      title: t('production.locations.closePage.action.pendingReadingsConfirmation.title'),
      text: t('production.locations.closePage.action.pendingReadingsConfirmation.text'),
      ok: t('common.syncNow'),
      cancel: t('production.locations.changeConnectionMode.confirmation.cancel.text'),
      onSheet: true,
      onCancel: leaveNow,
    })
    // Accepting starts the sending without calling `leave` here; only the cancel path goes through
    // `leaveNow`.
    if (isAccepted) syncNow()
  }

  onBeforeUnmount(() => {
    if (pendingCount.value) ProgramarSincronizacionDeCambiosDeUbicacionPendientes()
    orientation.unlock()
  })

  return {
    pendingCount,
    // Offline the question is skipped, as nothing could be sent now, and `leaveNow` shows a toast
    // instead. With no moves waiting it leaves without a word.
    goBack: () => (pendingCount.value && connectivity.isOnline() ? offerSync() : leaveNow()),
  }
}
