import type { TipoMovimientoPicking } from './enumeradosTA'
import type { UnidadContenedora } from './pale'
import type { LineaPedidoVenta } from './pedido'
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
  Marca: { Nombre: string } | null
  Seleccionada?: boolean
}

export interface PaleTratadoSinPedido {
  UnidadContenedora: UnidadContenedora
  NumeroEnvasesTotales: number
  MovimientoAlmacen: {
    NumeroEnvases: number
    IdMovimientoAlmacen: number
    UnidadLogisticaOrigen: UnidadContenedora
  }
  TipoMovimiento: TipoMovimientoPicking
}

export interface ReservaPale {
  Reserva: ConId
  UnidadContenedora: UnidadContenedora
  EnvasesReservados: number
}

export interface ReservaEliminar {
  /** Its `Id` is 0 when only the pallet is named. */
  Reserva: ConId
  UnidadContenedora: ConId
  UnidadContenedoraOrigenTraspaso: ConId | null
}

export interface MovimientoPicking {
  TipoMovimiento: TipoMovimientoPicking
  UnidadContenedoraDestino: UnidadContenedora | null
  UnidadContenedoraOrigen: UnidadContenedora | null
  NumeroEnvasesTraspaso: number
  LineaPedidoVenta: LineaPedidoVenta | null
  LineaPedidoVentaOrigen: LineaPedidoVenta | null
  InfoNuevoPale: object | null
  MercanciaAReprocesar: object[] | null
  ConfeccionReprocesado: object | null
}

export interface EstadoPaleParaPicking {
  Reservas: { LineaPedidoVenta: LineaPedidoVenta }[]
}
