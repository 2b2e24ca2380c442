import type { ConId } from '../entidad'
import type { EntornoDeTrabajo } from '../entorno'
import type { Cliente } from '../sujetos'
import type { Articulo } from '../traceability/articulo'
import type { LineaPedidoVenta, PedidoVenta } from '../traceability/pedido'

/** An auction sale. */
export type Venta = NonNullable<EntornoDeTrabajo['Venta']>

/** A broker. */
export type Corredor = ConId

/** A sales listing. */
export interface ListinVenta {
  Id: number
  /** In currency units, though the screens show hundredths. */
  Precio: number
  /** 0 open, 1 closed. */
  EstadoListin: number
  Cliente: Cliente | null
  Articulo: Articulo
  LineaPedidoVenta: LineaPedidoVenta | null
  Lineas: LineaListinVenta[]
}

/** A batch of a listing. New and changed ones are saved with `Id` and `Estado` 0, the others with `Estado` 1. */
export interface LineaListinVenta {
  Id: number
  Estado: number
  BultosVendidos: number
}

export interface CambiarEstadoListines {
  IdsListines: number[]
  /** 0 reopens, 1 closes. */
  NuevoEstado: 0 | 1
}

export interface EstadoMercanciaPedida {
  BultosPedido: number
  BultosPedidoPendiente: number
}

export interface NuevaLineaPedidoVenta extends Omit<LineaPedidoVenta, 'PedidoVenta' | 'Orden'> {
  /** With `Id` 0 the ERP makes a new order for the customer. */
  PedidoVenta: Pick<PedidoVenta, 'Id' | 'Cliente'>
  Confeccion: ConId | null
  Formulacion: ConId | null
}
