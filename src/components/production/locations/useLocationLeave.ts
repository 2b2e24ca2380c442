import { computed, onBeforeUnmount } from 'vue'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { ProgramarSincronizacionDeCambiosDeUbicacionPendientes } from '@/js/common/locationMoves/BkSynchronizationSupport'
import { obtenerMovimientosDeAlmacenPendientes } from '@/js/common/locationMoves/storedMoves'
import { usePage } from '@/js/common/pageStack'
import { connectivity } from '@/js/device/connectivity'
import { orientation } from '@/js/device/orientation'
import { t } from '@/js/i18n'

/** Moves that still wait are sent later, however the page is left. Its own back button offers to send them now. */
export function useLocationLeave(offerSync: (leaveAnyway: () => unknown) => void) {
  const { leave } = usePage()
  const pendingCount = computed(() => obtenerMovimientosDeAlmacenPendientes().length)

  function leaveNow() {
    if (pendingCount.value) BkNotification.Toast(t('production.locations.closePage.willSyncWhenOnline'))
    return leave()
  }

  onBeforeUnmount(() => {
    if (pendingCount.value) ProgramarSincronizacionDeCambiosDeUbicacionPendientes()
    orientation.unlock()
  })

  return {
    pendingCount,
    goBack: () => (pendingCount.value && connectivity.isOnline() ? offerSync(leaveNow) : leaveNow()),
  }
}
