import type { Marca } from './articulo'
import type { TipoMovimientoPicking } from './enumeradosTA'
import type { LineaProduccion } from './linea'
import type { UnidadContenedora } from './pale'
import type { InfoArticulo, LineaPedidoVenta } from './pedido'
import type { Ubicacion } from './ubicacion'
import type { ConId } from '../entidad'

export interface FiltroPicking {
  /** Year/month/day, without leading zeros. */
  FechaConsulta: string
  /** 0 not reserved, 1 partly, 2 fully, 3 not fully (0 and 1), 4 all. */
  EstadoLineaPedido: number
}

export interface LineaPedidoVentaPicking {
  LineaPedidoVenta: LineaPedidoVenta
  EnvasesReservados: number
  CantidadEnvasesTotales: number
  CantidadPalesTotales: number
  Marca: Marca | null
  Seleccionada?: boolean
}

export interface PaleTraspasadoReprocesado {
  UnidadContenedora: UnidadContenedora
  NumeroEnvasesTotales: number
  MovimientoAlmacen: {
    NumeroEnvases: number
    IdMovimientoAlmacen: number
    UnidadLogisticaOrigen: UnidadContenedora
  }
  TipoMovimiento: TipoMovimientoPicking
}

export interface ReservaLineaPedidoVentaPicking {
  /** With the `Id` 0 while it is not confirmed. */
  Reserva?: ConId | null
  UnidadContenedora?: UnidadContenedora | null
  EnvasesExistenciasUL?: number
  EnvasesReservados: number
  UnidadContenedoraOrigenTraspaso?: UnidadContenedora | null
}

export interface ReservaEliminar {
  /** With the `Id` 0 when only the pallet is named. */
  Reserva?: ConId | null
  UnidadContenedora?: ConId | null
  UnidadContenedoraOrigenTraspaso?: ConId | null
}

export interface EstadoUnidadLogisticaPicking {
  Reservas?: { LineaPedidoVenta: LineaPedidoVenta | null }[] | null
  UnidadLogistica?: UnidadContenedora
  UnidadContenedoraOrigenTraspaso?: UnidadContenedora | null
}

export interface InfoNuevoArticuloNumeroSerie {
  TipoPale: InfoArticulo | null
  Ubicacion: Ubicacion | null
}

export interface ConfeccionReprocesado {
  Producto: InfoArticulo | null
  Envase: InfoArticulo | null
  /** Null when the goods go onto a pallet that exists. */
  Pale: InfoArticulo | null
  Marca: Marca | null
  EnvasesPorPale: number | null
  LineaProduccion: LineaProduccion | null
  UbicacionDestino: Ubicacion | null
}

export interface MercanciaAReprocesar {
  IdPartida?: number
  IdUnidadLogistica: number
  NumeroEnvases: number
  LineaPedidoVentaOrigen?: LineaPedidoVenta | null
}

/** A pallet that was read for a movement. */
export type PalePicking = UnidadContenedora & { CajasDisponibles: number; CajasTraspasar: number }

/** A transfer or a reprocessing, as the user has prepared it. */
export interface DatosMovimientoPicking {
  TipoMovimiento: TipoMovimientoPicking
  /** The destination. A new pallet has no `Id`. */
  Base: Partial<PalePicking> & Pick<PalePicking, 'NumeroSerie' | 'CajasTraspasar'>
  Mercancia: PalePicking[]
  /** A reprocessing only marks the pallet as new: its data are in the packaging. */
  InfoNuevoPale: InfoNuevoArticuloNumeroSerie | { Articulo: { Id: 0; Nombre: string } } | null
  MercanciaAReprocesar?: MercanciaAReprocesar[]
  ConfeccionReprocesado?: ConfeccionReprocesado
}

/** What is posted: one for a reprocessing, and one for each goods pallet of a transfer. */
export interface InfoPicking {
  TipoMovimiento: TipoMovimientoPicking
  UnidadContenedoraDestino: DatosMovimientoPicking['Base'] | null
  UnidadContenedoraOrigen: PalePicking
  NumeroEnvasesTraspaso: number
  /** With the `Id` 0 when there is no sales order. */
  LineaPedidoVenta: ConId
  LineaPedidoVentaOrigen?: LineaPedidoVenta | null
  InfoNuevoPale: DatosMovimientoPicking['InfoNuevoPale']
  MercanciaAReprocesar: MercanciaAReprocesar[] | null
  ConfeccionReprocesado: ConfeccionReprocesado | null
}

/** An accepted posting names the pallets that it made; a refused one gives its reasons. */
export type ResultadoPicking =
  string | { Tag?: { NumeroSerie?: string } | null; Mensaje?: string; mensaje?: string } | null
