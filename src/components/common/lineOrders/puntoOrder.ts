import { cargaDe, hasCodigo, type Respuesta } from '@tillora/common/respuesta'
import type { PedidoPlanificadoParaPaletizado } from '@tillora/common/traceability/pedido'
import { alertRefusal, type ErpSteps, type WriteOptions } from '@/composables/useErpCall'
import {
  callCambiarOrdenPedidosPlanificados,
  callObtenerPedidosPlanificadosPuntoDePaletizado,
} from '@/js/services/traceability/paletizado/pedidos'

/** A planning that has been put in front of others of its point. */
export interface Movement {
  id: number
  /** The plannings behind it on the screen, next one first. */
  before: number[]
  /** The planning has only got more pallets: while the floor makes one of them, it keeps its place. */
  hasGrown?: boolean
}

/** Others plan at the same point: it goes in front of the first that is still there. */
export function withMoved(ids: number[], { id, before }: Movement) {
  const others = ids.filter(other => other !== id)
  const next = before.find(other => others.includes(other))
  return others.toSpliced(next === undefined ? others.length : others.indexOf(next), 0, id)
}

const NONE_PLANNED = 214

const planningIdOf = (pedido: PedidoPlanificadoParaPaletizado) =>
  pedido.IdPartesProduccionPrevistoSalidaPuntoPaletizado

/** Moves plannings within what the ERP has at their point now. Gives the reply when that is done. */
export async function savePuntoOrder(
  steps: ErpSteps,
  idPunto: number,
  movements: Movement[],
  options: WriteOptions & { what: string; onRefused?: (respuesta: Respuesta) => unknown },
) {
  const { what, preloader, tellFailure, onRefused = alertRefusal } = options
  async function callPedidos() {
    const reply = await callObtenerPedidosPlanificadosPuntoDePaletizado(idPunto)
    return { ...reply, pedidos: reply.Valor ? (cargaDe(reply) ?? []) : [] }
  }
  async function readPedidos() {
    const reply = await steps.readReply(callPedidos, { preloader, tellFailure })
    if (!reply) return
    if (!reply.Valor && !hasCodigo(reply, NONE_PLANNED)) return void onRefused(reply)
    const { pedidos } = reply
    return movements.every(({ id }) => pedidos.some(pedido => planningIdOf(pedido) === id)) ? pedidos : null
  }
  const now = await steps.onNow({ what, read: readPedidos })
  if (!now) return
  const isInProduction = (id: number) => now.some(one => planningIdOf(one) === id && one.TipoEstado === 1)
  const ids = movements
    .filter(({ id, hasGrown }) => !hasGrown || !isInProduction(id))
    .reduce(
      withMoved,
      now.flatMap(pedido => planningIdOf(pedido) || []),
    )
    .join()
  return steps.writeAction(() => callCambiarOrdenPedidosPlanificados(ids), options)
}
