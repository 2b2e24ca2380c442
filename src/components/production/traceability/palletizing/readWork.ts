import { cargaDe, cargaLegibleDe, hasCodigo, type Respuesta } from '@tillora/common/respuesta'
import type { PaleConfeccionado, PaleSinPedidoPlanificado } from '@tillora/common/traceability/paletizado'
import type { PedidoPlanificadoParaPaletizado } from '@tillora/common/traceability/pedido'
import {
  refusalOrThrow,
  toastConnectionFailed,
  toastRefusal,
  type ErpSteps,
  type ReadOptions,
} from '@/composables/useErpCall'
import { callObtenerPaleActivoSinPedidoPlanificado } from '@/js/services/traceability/paletizado/paleEnCurso'
import { callObtenerUltimosPalesConfeccionadosYEnConfeccion } from '@/js/services/traceability/paletizado/pales'
import { callObtenerPedidosPlanificadosPuntoDePaletizado } from '@/js/services/traceability/paletizado/pedidos'
import { useTraceabilityStore } from '@/js/stores/traceability'
import { isInProgress, keyOf, workOf, type Work } from './work'

type Reads = Pick<ErpSteps, 'read' | 'readReply'>

const NO_PEDIDOS = 214

/** The planned orders of a point. Undefined when they do not come. */
export async function readPlanned({ read }: Pick<Reads, 'read'>, idPunto: number, options: ReadOptions) {
  const found = await read(async () => {
    const reply = await callObtenerPedidosPlanificadosPuntoDePaletizado(idPunto).catch(
      refusalOrThrow<Respuesta<PedidoPlanificadoParaPaletizado[]>>,
    )
    if (!reply.Valor && !hasCodigo(reply, NO_PEDIDOS)) return { refusal: reply }
    const pedidos = (reply.Valor && cargaDe(reply)) || []
    return { work: { pedidos: [...pedidos], withoutPedido: null } } // What is no list counts as a failed call.
  }, options)
  if (found?.refusal && !options.background) toastRefusal(found.refusal)
  return found?.work
}

/** The pallet in progress that belongs to no planned order, or is reopened. */
export const readUnplanned = (
  { read }: Pick<Reads, 'read'>,
  idPunto: number,
  options: ReadOptions,
  entry?: PaleConfeccionado,
) =>
  read(async () => {
    const reply = await callObtenerPaleActivoSinPedidoPlanificado(idPunto).catch(
      refusalOrThrow<Respuesta<PaleSinPedidoPlanificado>>,
    )
    const isEdited = !!entry && useTraceabilityStore().idsRetrabajosEditados?.includes(entry.Id_NumeroSerie)
    return workOf(reply.Valor ? cargaDe(reply) : null, isEdited)
  }, options)

async function readCards(
  reads: Reads,
  idPunto: number,
  options: ReadOptions,
  entry?: PaleConfeccionado,
): Promise<Work | undefined> {
  // Asked at the same time, though it counts only where no order is in progress.
  let failure: unknown
  const reading = readUnplanned(
    reads,
    idPunto,
    { ...options, tellFailure: error => (failure = error) },
    entry,
  )
  const planned = await readPlanned(reads, idPunto, options)
  if (!planned || planned.pedidos.some(isInProgress)) return planned

  const unplanned = await reading
  if (failure) toastConnectionFailed(failure)
  // Unanswered, it leaves the orders to work with, but no ground for saying that the point is empty: the pallet in progress
  // may have a card of its own.
  if (!unplanned)
    return options.background || !planned.pedidos.length ? undefined : { ...planned, entry: undefined }
  const reopened = unplanned.pedidos.map(keyOf)
  const others = planned.pedidos.filter(pedido => !reopened.includes(keyOf(pedido)))
  return { ...unplanned, pedidos: [...unplanned.pedidos, ...others] }
}

/** What the cards of a point show. Undefined when the ERP does not tell. */
export async function readWork(reads: Reads, idPunto: number, options: ReadOptions) {
  // Before the cards: when another tablet goes on to the next one in between, a finish finds another pallet and stops.
  const pales = await reads.readReply(
    () => callObtenerUltimosPalesConfeccionadosYEnConfeccion(idPunto, 0),
    options,
  )
  if (!pales) return
  const entry = cargaLegibleDe(pales)?.PalesEnCurso?.[0]
  const cards = await readCards(reads, idPunto, options, entry)
  return cards && { entry, ...cards }
}
