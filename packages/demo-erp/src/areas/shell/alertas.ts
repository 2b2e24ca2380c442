/*
 * Lists the pending alerts whose text contains one of the searched texts, and changes their state.
 * An empty list of criteria finds nothing.
 */
import type { AlertaNotificacion, BusquedaAlertaNotificacion } from '@tillora/common/alertas'
import { below, lowerCase, post, valida } from '../../route'

export const rutasAlertas = below('/api/AlertaNotificacion', [
  // The dates of the criteria are left aside: the screens send fixed ones.
  post<BusquedaAlertaNotificacion[]>('/ObtenerAlertasNotificacion', ({ datos, body }) =>
    datos.alertas.filter(
      ({ Situacion, Alerta }) =>
        Situacion === 'Pendiente' && body.some(({ TextoBusqueda }) => Alerta?.Texto.includes(TextoBusqueda)),
    ),
  ),

  lowerCase(
    post<AlertaNotificacion[]>('/CambiarEstadoAlertaNotificacion', ({ datos, body }) => {
      // Alerts that the body does not mention, or mentions without a state, keep the one they
      // have.
      for (const alerta of datos.alertas)
        alerta.Situacion = body.find(({ Id }) => Id === alerta.Id)?.Situacion ?? alerta.Situacion
      return valida()
    }),
  ),
])
