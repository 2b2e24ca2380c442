interface WorkPart {
  Id_ParteProduccion: number
  Id_OrdenProduccion: number
  Id_ParteProduccionEstado: number
  Codigo_ParteProduccionEstado: string
  Nombre_ParteProduccionEstado: string
  /** Hexadecimal. */
  Color_ParteProduccionEstado: string
  NombreArticulo: string
  Prioridad: number
  ObservacionesOrden: string
  FechaFinalizacionOrden: string | null
  NombreCliente: string
  NumeroSerie: string
  Id_TrabajadorPropietario: number
  NumeroTrabajadoresActivos: number
  NumeroTrabajadoresPrevistos: number
  /** 0 or 1, as is `TieneIntervencionActiva`. */
  TrabajosEnDomicilio: number
  TieneIntervencionActiva: number
}

/** A repair part in a list. */
export interface WorkPartItem extends WorkPart {
  Fecha: string
  Serie: string
  Numero: number
  FechaInicio: string | null
  NombreTrabajadorCompleto: string
  DireccionClienteCompleta: string | null
  Latitud: number | null
  Longitud: number | null
  Distancia: number | null
  FirmaParte: string | null
  FirmaAlbaran: string | null
}

export interface WorkPartDetails extends WorkPart {
  SerieParte: string
  NumeroParte: number
  ObservacionesParte: string
  SerieOrden: string
  NumeroOrden: number
  Id_Articulo: number
  FechaInicio: string
}
