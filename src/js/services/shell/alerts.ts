import type { AlertaNotificacion, BusquedaAlertaNotificacion } from '@tillora/common/alertas'
import type { RespuestaValidacion } from '@tillora/common/respuesta'
import { ApiModule, asList, resource } from '@/js/services/api'

const { post } = resource(ApiModule.Alerts)

export const callGetAlertsERP = (alertFilters: BusquedaAlertaNotificacion[]) =>
  asList(post<AlertaNotificacion[]>('/ObtenerAlertasNotificacion', {}, alertFilters))

/** Each alert carries its new `Situacion`. */
export const callChangeAlertStatus = (alertsList: AlertaNotificacion[]) =>
  post<RespuestaValidacion | null>('/CambiarEstadoAlertaNotificacion', {}, alertsList)
