/*
 * Holds the reading mode and the connection mode of the page and settles when each may change. A
 * change by hand asks first if it would cost readings, while one reported by the device waits
 * until no readings are listed. Both ways of changing the connection end in `setOffline`, which
 * refuses to go offline without stored locations.
 */
import { computed, onScopeDispose, ref, watch } from 'vue'
import '@/components/common/UCRichToast.vue' // Fetched with the page: its first toast comes when the connection has gone.
import { showToast } from '@/js/common/feedback/BkNotificationExSupport'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { confirm } from '@/js/common/feedback/confirm'
import { TraceabilityController } from '@/js/controllers/TraceabilityController'
import { connectivity } from '@/js/device/connectivity'
import { t } from '@/js/i18n'
import { useTraceabilityStore } from '@/js/stores/traceability'

export const modosLectura = { INDIVIDUAL: 'i', MULTIPLE: 'm' } as const
type ModoLectura = (typeof modosLectura)[keyof typeof modosLectura]

/** One pallet or several, with the ERP or without. Only a connection that goes leaves the readings alone. */
export function useLocationModes(hasReadings: () => boolean) {
  const store = useTraceabilityStore()
  const modoLectura = ref<ModoLectura>(modosLectura.MULTIPLE)
  const isOffline = ref(!connectivity.isOnline())

  const tellNoUbicaciones = () =>
    BkNotification.Failure(
      t('production.locations.changeConnectionMode.action.noLocationsAvailableOffline.text'),
    )

  async function changeModoLectura(modo: ModoLectura) {
    if (modo === modoLectura.value) return
    const title = t('production.locations.changeReadingMode.action.pendingReadingsConfirmation.title')
    const text = t('production.locations.changeReadingMode.action.pendingReadingsConfirmation.text')
    // The mode is assigned only after the answer, because `useLocationMove` empties its list the
    // moment `modoLectura` changes.
    if (!hasReadings() || (await confirm({ title, text, onSheet: true }))) modoLectura.value = modo
  }

  function setOffline(offline: boolean) {
    // Returns before `isOffline` is touched, so the page stays in its present mode.
    if (offline && !store.ubicacionesAlmacen) return tellNoUbicaciones()
    isOffline.value = offline
    showToast({
      position: 'center',
      icon: offline ? 'wifi_off' : 'wifi',
      text: offline
        ? t('production.locations.changeConnectionMode.action.successToast.disconnected')
        : t('production.locations.changeConnectionMode.action.successToast.connected'),
    })
  }

  async function changeModoConexion() {
    const offline = !isOffline.value
    const title = t('production.locations.changeConnectionMode.action.pendingReadingsConfirmation.title')
    const text = t('production.locations.changeConnectionMode.action.pendingReadingsConfirmation.text')
    // Going offline keeps the readings and needs no question. Going online empties the list in
    // `useLocationMove`, hence the confirmation.
    if (offline || !hasReadings() || (await confirm({ title, text, onSheet: true }))) setOffline(offline)
  }

  /** What the device has reported last. The page follows once no pallets are listed. */
  const reported = ref<boolean>()
  onScopeDispose(connectivity.watch(isOnline => (reported.value = isOnline)))
  watch(
    () => (hasReadings() ? undefined : reported.value),
    isOnline => {
      // Undefined means that nothing was reported or that pallets are listed. A report that comes
      // while they are stays in `reported` and arrives here once the list is empty.
      if (isOnline === undefined) return
      // Used up here, or the next emptied list would apply the same report again and override a
      // mode chosen by hand since.
      reported.value = undefined
      // The two flags are opposites, so different values mean that the page already agrees: online
      // reported as true with `isOffline` false changes nothing.
      if (isOnline !== isOffline.value) return
      setOffline(!isOnline)
      if (isOnline) BkNotification.Toast(t('production.locations.connection.reconnected.toastText'), 5000)
      else BkNotification.Toast(t('production.locations.connection.lost.toastText'))
    },
  )

  if (!store.ubicacionesAlmacen) {
    void TraceabilityController.ObtenerTodasLasUbicacionesDisponibles()
    if (isOffline.value) tellNoUbicaciones()
  }

  return {
    modoLectura,
    isOffline,
    /** Never null: the field would ask the ERP. */
    ubicacionesOffline: computed(() => store.ubicacionesAlmacen ?? []),
    changeModoLectura,
    changeModoConexion,
  }
}
