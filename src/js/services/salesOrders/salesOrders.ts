import { parametrosSP, type Respuesta } from '@tillora/common/respuesta'
import type {
  ConfeccionHabitualPedidos,
  LineaPedidoVenta,
  PedidoVenta,
  ReservaDePedido,
  UnidadMedidaDeArticulo,
} from '@tillora/common/sales/pedidoVenta'
import { ApiModule, asDeletion, resource } from '@/js/services/api'
import type { Once } from '@/js/services/once'
import { callExecuteSPERP } from '@/js/services/procedures'

const { get, post, del } = resource(`${ApiModule.Commercialization}/GestionComercial`)

export const callSaveSaleOrder = (order: PedidoVenta) =>
  post<Once<Respuesta>>('/GuardarPedidoVenta', {}, order)

export const callDeleteSaleOrder = (idPedidoVenta: number) =>
  asDeletion(del('/EliminarPedidoVenta', { idPedidoVenta }))

export const callDeleteSaleOrderLine = (lines: LineaPedidoVenta[]) =>
  asDeletion(del('/LineasPedidoVenta', {}, lines))

/** One id, or several joined by commas. */
export const callReservations = (idsPedidoVenta: number | string) =>
  get<Respuesta<never, ReservaDePedido[]>>('/ReservasXIdsPedidoVenta', { idsPedidoVenta })

export const callGetUnitsMeasuredByItem = (idProducto: number, idEnvase: number, idPale: number) =>
  get<Respuesta<never, UnidadMedidaDeArticulo[]>>('/ObtenerUnidadesMedidaPorArticulos', {
    idProducto,
    idEnvase,
    idPale,
  })

export const callFetchCommonPackagingSalesOrders = (id_Cliente: number, idEmpresa: number) =>
  callExecuteSPERP<ConfeccionHabitualPedidos>(
    'APPTILLORA_ConfeccionesHabitualesPedidosVenta',
    parametrosSP({ id_Cliente, idEmpresa, fechaComprobacionBloqueos: new Date() }),
    'ConfeccionHabitualPedidosJSON',
  )
