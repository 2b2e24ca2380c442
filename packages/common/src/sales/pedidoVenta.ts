import type { ConId } from '../entidad'
import type { Articulo, Marca } from '../traceability/articulo'

/** A packaging that a customer usually orders. */
export interface ConfeccionHabitualPedidos {
  Producto: Articulo
  Envase: Articulo
  Palet: Articulo
  Marca: Marca | null
  Direccion: ConId | null
  EnvasesPorPalet: number
}

export interface ReservaDePedido {
  Id_PedidoVenta: number
  Id_LineaPedidoVenta: number
  CantidadEnvaseRealizadoReal: number
  CantidadTotal: number
}

export interface UnidadMedidaDeArticulo {
  unidadMedida?: { id: number; codigo: string; nombre: string } | null
}
