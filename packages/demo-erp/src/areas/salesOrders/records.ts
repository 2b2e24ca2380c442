import type { ConfeccionHabitualPedidos, LineaPedidoVenta } from '@tillora/common/sales/pedidoVenta'

/** What only sales know of an order of the house. `observaciones` is markup. */
export interface VentaDePedido {
  Id: number
  idSujetoVendedor: number
  observaciones: string
}

/** The same for one of its lines. */
export type VentaDeLinea = Pick<
  LineaPedidoVenta,
  'Id' | 'PaleMixto' | 'Precio' | 'PrecioPor' | 'Confeccion' | 'AlmacenOrigen' | 'Observaciones'
>

/** Production never sees a text line. */
export interface TextoDePedido {
  Id: number
  idPedido: number
  TextoLinea: string
}

export const UNIDADES = {
  kilo: { Id: 1, Codigo: 'KG', Nombre: 'Kilogramo' },
  caja: { Id: 2, Codigo: 'CAJA', Nombre: 'Caja' },
  pale: { Id: 3, Codigo: 'PALE', Nombre: 'Palé' },
}

export const records = () => ({
  ventasDePedido: [] as VentaDePedido[],
  ventasDeLinea: [] as VentaDeLinea[],
  textosDePedido: [] as TextoDePedido[],
  confeccionesHabituales: [] as (ConfeccionHabitualPedidos & { idCliente: number })[],
})
