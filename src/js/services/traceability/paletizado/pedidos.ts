/*
 * Reads the orders planned for a point or a line, changes their order and ends the manufacture of
 * an order line. `Codigo` "214" stands for two different refusals here, no orders in the list and
 * a pallet still in progress at the end, so it has to be read per call. The new order is one `Ids`
 * value: plannings 9, 4 and 7 go as "9,4,7".
 */
import type { Respuesta } from '@tillora/common/respuesta'
import type { PedidoPlanificadoParaPaletizado } from '@tillora/common/traceability/pedido'
import { paletizado, type Ids } from '../resources'

/** Without orders it refuses with `Codigo` "214". */
export const callObtenerPedidosPlanificadosPuntoDePaletizado = (idPuntoDePaletizado: number) =>
  paletizado.get<Respuesta<PedidoPlanificadoParaPaletizado[]>>('/PedidosPlanificadosPuntoDePaletizado', {
    idPuntoDePaletizado,
  })

/**
 * Same row type as the query by point, but keyed by line.
 */
export const callObtenerPedidosPlanificadosLineaDeProduccion = (idLineaProduccion: number) =>
  paletizado.get<Respuesta<PedidoPlanificadoParaPaletizado[]>>('/PedidosPlanificadosLineaDeProduccion', {
    idLineaProduccion,
  })

/**
 * The path does not follow the function's name, and `modoBusqueda` is passed on unchecked.
 */
export const callObtenerPedidoPlanificadoPuntoDePaletizado = (
  ordenPedido: number,
  idPuntoDePaletizado: number,
  modoBusqueda: number,
) =>
  paletizado.get<Respuesta>('/PedidoPlanificadoPorOrdenDeUnPuntoDePaletizado', {
    ordenPedido,
    idPuntoDePaletizado,
    modoBusqueda,
  })

/** Takes the ids of all the point's plannings, in their new order. */
export const callCambiarOrdenPedidosPlanificados = (idsPedidosPlanificados: Ids) =>
  paletizado.get<Respuesta>('/CambiarOrdenPedidosPlanificados', { idsPedidosPlanificados })

/** Refuses with `Codigo` "214" while the order has a pallet in progress. */
export const callFinalizarFabricacionLineaPedido = (
  idPartesProduccionPrevistoSalidaPuntoPaletizado: number,
  idPuntoPaletizado: number,
  idLineaPedidoVenta: number,
) =>
  paletizado.get<Respuesta>('/FinalizarFabricacionLineaPedido', {
    idPartesProduccionPrevistoSalidaPuntoPaletizado,
    idPuntoPaletizado,
    idLineaPedidoVenta,
  })
