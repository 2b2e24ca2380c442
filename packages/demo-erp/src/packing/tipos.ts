import type { Articulo } from '@tillora/common/traceability/articulo'
import type { TipoEnvasadoElementoProduccion } from '@tillora/common/traceability/envasado'
import type { Existencia } from '@tillora/common/traceability/pale'
import type { Lote } from '@tillora/common/traceability/partida'
import type { DatoAuxiliar, PedidoVenta } from '@tillora/common/traceability/pedido'
import type { Ubicacion } from '@tillora/common/traceability/ubicacion'

// The records as the ERP keeps them. They name one another by id, 0 for none; replies are built from them.

export interface LineaPedido {
  Id: number
  Orden: number
  PedidoVenta: PedidoVenta
  envasado: TipoEnvasadoElementoProduccion
  pales: number
  palesReservados: number
  idOrdenProduccion: number
  FechaEntrega: string
  lote: string
  observaciones: { pedido: string; linea: string; porte: string }
  datosAuxiliares: DatoAuxiliar[]
}

export interface Planificacion {
  Id: number
  idPunto: number
  idLineaPedido: number
  Orden: number
  /** Still to make, the one in progress included. */
  CantidadPalet: number
}

export interface Volcado {
  Id: number
  idPuntoVolcado: number
  idPartida: number
  idPale: number
  kilos: number
  FechaInicio: string
  FechaFin: string
  Lote: Lote | null
  fueraUso: boolean
  pedidos: { idLineaPedido: number; fueraUso: boolean }[]
}

export interface Pale {
  Id: number
  NumeroSerie: string
  CodigoBarrasPale: string
  FechaFabricacion: string
  Ubicacion: Ubicacion | null
  /** Empty until it is first finished, and once it has been dumped or shipped. */
  Existencias: Existencia[]
  tag: string | null
  /** 0 for a pallet that came in from the field. */
  idPunto: number
  idLineaPedido: number
  envasado: TipoEnvasadoElementoProduccion | null
}

/** Containers that were filled from one batch of one source pallet. */
export interface Origen {
  idPale: number
  idPartida: number
  envases: number
}

/** A pallet in progress; the record goes when the pallet is finished or deleted. */
export interface Registro {
  Id: number
  idPunto: number
  idPale: number
  envasado: TipoEnvasadoElementoProduccion
  reabierto: boolean
  origenes: Origen[]
}

export interface Caja {
  Id: number
  CodigoBarras: string
  Producto: Articulo
  Envase: Articulo
  Palet: Articulo
  Fecha: string
  idPale: number
}

export interface ActividadCaja {
  Id: number
  idCaja: number
  etiqueta: string
  idActividad: number
  idTrabajador: number
}

/** What would have come out of a printer. */
export type Etiqueta = { idPale: number } | { idPartida: number; envases: number; kilos: number }
