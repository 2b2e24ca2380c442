import type { AlertaNotificacion } from '@tillora/common/alertas'
import { useSettingRef } from '@tillora/settings'
import { ref, watch } from 'vue'
import { useBusEvent } from '@/composables/useBusEvent'
import { useErpReads } from '@/composables/useErpReads'
import { usePolling } from '@/composables/usePolling'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { t } from '@/js/i18n'
import { asListOrNone } from '@/js/services/asListOrNone'
import { callChangeAlertStatus, callGetAlertsERP } from '@/js/services/shell/alerts'
import { useTraceabilityStore } from '@/js/stores/traceability'

const DEFAULT_SECONDS = 60

export const isPending = ({ Situacion }: AlertaNotificacion) => Situacion === 'Pendiente'

/** Old installations hand the setting down unchecked, and a 0 would flood the server. */
function refreshIntervalMs() {
  const seconds: unknown = useSettingRef('Alertas.TiempoActualizacionAutomatica').value
  return 1000 * (typeof seconds === 'number' && seconds >= 1 ? seconds : DEFAULT_SECONDS)
}

/** The alerts of one viewer. Only a filtered one has criteria, which the production screens leave in their store. */
export function useAlertsERP(isFiltered: boolean) {
  const erp = useErpReads()
  const traceability = useTraceabilityStore()
  const areFilteredOn = useSettingRef('Alertas.ActivarConFiltro')
  const isAutomatic = useSettingRef('Alertas.ActualizarAutomaticamente')

  const alerts = ref<AlertaNotificacion[]>([])
  const pendingCount = ref(0)
  const loading = ref(false)
  const hasFailed = ref(false)

  function empty() {
    erp.forget('alerts')
    alerts.value = []
    loading.value = hasFailed.value = false
  }

  function fail() {
    loading.value = false
    hasFailed.value = true
    BkNotification.Failure(t('notificationAlerts.errorQuerying'))
  }

  async function getAlertsERP() {
    if (!isFiltered || !areFilteredOn.value) return
    const criteria = traceability.criteriosDeBusquedaParaAlertasNotificacionDelUsuario
    empty()
    if (!criteria?.length) return

    loading.value = true
    // In the background, or it would hold up the refresh of the page around it.
    const reply = await erp.read(() => asListOrNone(callGetAlertsERP(criteria)), {
      background: 'told',
      latest: 'alerts',
      tellFailure: fail,
    })
    if (!reply) return
    loading.value = false
    alerts.value = reply
    pendingCount.value = reply.length
  }

  /** Sent as a read: it does no harm twice, so the next mark need not wait for this one. */
  async function markAsRead(marked: AlertaNotificacion[]) {
    for (const alert of marked) alert.Situacion = 'Leida'
    const isAccepted = await erp.read(async () => (await callChangeAlertStatus(marked))?.valor !== false, {
      background: true,
    })
    if (isAccepted) pendingCount.value = Math.max(pendingCount.value - marked.length, 0)
    else await getAlertsERP()
  }

  const intervalMs = ref(isFiltered && areFilteredOn.value && isAutomatic.value ? refreshIntervalMs() : 0)
  if (intervalMs.value) void getAlertsERP()
  usePolling(() => (isAutomatic.value ? getAlertsERP() : (intervalMs.value = 0)), intervalMs)

  useBusEvent('PCVisorDeAlertasYNotificaciones_actualizarNumeroAlertas', getAlertsERP)
  watch(areFilteredOn, isOn => {
    if (isOn) return getAlertsERP()
    empty()
    pendingCount.value = 0
  })

  return { alerts, pendingCount, loading, hasFailed, areFilteredOn, getAlertsERP, markAsRead }
}
