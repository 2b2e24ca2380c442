import { cargaLegibleDe, type Respuesta } from '@tillora/common/respuesta'
import type { PedidoPlanificadoParaPaletizado } from '@tillora/common/traceability/pedido'
import type { ErpSteps, WriteOptions } from '@/composables/useErpCall'
import {
  callCambiarOrdenPedidosPlanificados,
  callObtenerPedidosPlanificadosPuntoDePaletizado,
} from '@/js/services/traceability/paletizado/pedidos'

/** A planning that has been put in front of others of its point. */
export interface Movement {
  id: number
  /** The plannings behind it on the screen, next one first. */
  before: number[]
}

type Planned = Partial<
  Pick<
    PedidoPlanificadoParaPaletizado,
    'IdPartesProduccionPrevistoSalidaPuntoPaletizado' | 'IdLineaPedidoVenta' | 'TipoEstado'
  >
>

interface OrderOptions extends WriteOptions {
  what: string
  onRefused?: (respuesta: Respuesta) => unknown
  /** For a screen whose list is not that of the floor, which may hold fewer. */
  readPlanned?: () => Promise<Planned[] | undefined>
}

/** Others plan at the same point: it goes in front of the first that is still there. */
export function withMoved(ids: number[], { id, before }: Movement) {
  const others = ids.filter(other => other !== id)
  const next = before.find(other => others.includes(other))
  return others.toSpliced(next === undefined ? others.length : others.indexOf(next), 0, id)
}

const planningIdOf = (planned: Planned) => planned.IdPartesProduccionPrevistoSalidaPuntoPaletizado
const planningIdsOf = (planned: Planned[]) => planned.flatMap(one => planningIdOf(one) || [])

async function readFloor(steps: ErpSteps, idPunto: number, { preloader, tellFailure }: WriteOptions) {
  const call = () => callObtenerPedidosPlanificadosPuntoDePaletizado(idPunto)
  const pedidos = await steps.readAction(call, { preloader, tellFailure, mayBeNone: true })
  return pedidos === null ? [] : pedidos
}

const saveIds = (steps: ErpSteps, ids: number[], options: OrderOptions) =>
  steps.writeAction(() => callCambiarOrdenPedidosPlanificados(ids.join()), options)

/** Moves plannings within what the ERP has at their point now. Gives the reply when that is done. */
export async function savePuntoOrder(
  steps: ErpSteps,
  idPunto: number,
  movements: Movement[],
  options: OrderOptions,
) {
  const { what, readPlanned = () => readFloor(steps, idPunto, options) } = options
  const ids = await steps.onNow({
    what,
    async read() {
      const planned = await readPlanned()
      const ids = planned && planningIdsOf(planned)
      return ids && (movements.every(({ id }) => ids.includes(id)) ? ids : null)
    },
  })
  return ids && saveIds(steps, movements.reduce(withMoved, ids), options)
}

/** For a tap that plans: its outcome is there once the ERP has the pallets, and their place at the point follows. */
export function awaitPlanned() {
  let onPlanned = () => {}
  const planned = new Promise<true>(resolve => (onPlanned = () => resolve(true)))
  return { planned, onPlanned }
}

/**
 * Puts what has just been planned in its place. Gives the reply when it was not there already. A planning whose reply was
 * lost has taken its id along: then the order line tells.
 */
export async function savePlannedPlace(
  steps: ErpSteps,
  idPunto: number,
  planning: { accepted: Respuesta; idLineaPedido: number; before: number[] },
  options: OrderOptions,
) {
  const { what, readPlanned = () => readFloor(steps, idPunto, options) } = options
  const now = await steps.onNow({ what, read: readPlanned })
  if (!now) return
  const id = Number(cargaLegibleDe(planning.accepted))
  const [own, other] = now.filter(one =>
    id ? planningIdOf(one) === id : one.IdLineaPedidoVenta === planning.idLineaPedido,
  )
  // More pallets of the order that the floor is making join it, and it keeps its place.
  if (!own || other || own.TipoEstado === 1) return
  const ids = planningIdsOf(now)
  const moved = withMoved(ids, { id: planningIdOf(own)!, before: planning.before })
  if (moved.join() !== ids.join()) return saveIds(steps, moved, options)
}
