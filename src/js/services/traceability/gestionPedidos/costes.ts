/*
 * Starts, stops, pauses and resumes the costing of an order on a production line, removes its end
 * date, and checks whether an order line has its pallets and containers reserved. The four state
 * changes go through `get`, so a call here is not a mere read just because of its verb.
 */
import type { Respuesta } from '@tillora/common/respuesta'
import { gestionPedidos } from '../resources'

// All take one real production part; each endpoint spells that key in its own way.

export const callIniciarCostesPedido = (IdParteProduccionReal: number, IdLineaProduccion: number) =>
  gestionPedidos.get<Respuesta>('/IniciarCostesPedido', { IdParteProduccionReal, IdLineaProduccion })

export const callDetenerCostesPedido = (IdParteProduccionReal: number, IdLineaProduccion: number) =>
  gestionPedidos.get<Respuesta>('/DetenerCostesPedido', { IdParteProduccionReal, IdLineaProduccion })

/**
 * The plural `idPartesProduccionReal` still takes one number. The shorthand sends it as the key,
 * so aligning it with the resume call would change the request.
 */
export const callPausarCostesPedido = (idPartesProduccionReal: number, idLineaProduccion: number) =>
  gestionPedidos.get<Respuesta>('/PausarCostesPedido', { idPartesProduccionReal, idLineaProduccion })

export const callReanudarCostesPedido = (idParteProduccionReal: number, idLineaProduccion: number) =>
  gestionPedidos.get<Respuesta>('/ReanudarCostesPedido', { idParteProduccionReal, idLineaProduccion })

export const callEliminarFechaFinCostesPedido = (IdParteProduccionReal: number) =>
  gestionPedidos.del<Respuesta>('/EliminarFechaFinCostesPedido', { IdParteProduccionReal })

export const callComprobarSiTodosLosPalesYEnvasesDeLaLineaPedidoHanSidoReservadoAlPedido = (
  idPartesProduccionReal: number,
  idLineaPedidoVenta: number,
) =>
  gestionPedidos.get<Respuesta<boolean>>(
    '/ComprobarSiTodosLosPalesYEnvasesDeLaLineaPedidoHanSidoReservadoAlPedido',
    { idPartesProduccionReal, idLineaPedidoVenta },
  )
