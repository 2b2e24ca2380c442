export interface AlertaNotificacion {
  Id: number
  Situacion: 'Pendiente' | 'Leida'
  Alerta?: { Titulo: string; Texto: string; FechaHora: string } | null
}

export interface BusquedaAlertaNotificacion {
  TipoAlertaOrigenBusqueda: string
  /** A text that the alert must contain. */
  TextoBusqueda: string
  FechaInicioBusqueda: string
  FechaFinBusqueda: string
}
