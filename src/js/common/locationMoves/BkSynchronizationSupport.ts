import { cargaDe, type Respuesta } from '@tillora/common/respuesta'
import type {
  MovimientoPendiente,
  ReferenciaPale,
  ResultadoCambioUbicacion,
  Ubicacion,
} from '@tillora/common/traceability/ubicacion'
import { ObtenerCadenaIds } from '@/js/common/BKCommonSupport'
import { reasonOf, refusalOf, refusalOrThrow, wasNotDone } from '@/js/common/erp/failures'
import { runTap } from '@/js/common/erp/runTap'
import { earlierThan, isLocked, type Screen } from '@/js/common/erp/taps'
import { connectivity } from '@/js/device/connectivity'
import { t } from '@/js/i18n'
import { UnreadableReply } from '@/js/services/api'
import {
  callCambiarUbicacion,
  callSincronizarMovimientosCambioUbicacion,
} from '@/js/services/traceability/ubicaciones'
import { redirectMoves, settleMoves } from './settleMoves'
import { guardarMovimientosDeAlmacenPendientes, obtenerMovimientosDeAlmacenPendientes } from './storedMoves'

/** Every request that moves pallets holds this lock, so that none overtakes another. Meanwhile the queue only grows. */
export const MOVES = 'movimientos:almacen'

const RETRY_MS = 60_000

/** Undefined when `Mensaje` is no list. */
function resultadosOf(respuesta: Respuesta<ResultadoCambioUbicacion[]>) {
  try {
    const resultados = cargaDe(respuesta)
    if (Array.isArray(resultados)) return resultados
  } catch {
    return undefined
  }
}

/** With the verdict on all pallets, and one line for each: also who has not waited for it reads what was moved. */
function withResults(
  respuesta: Respuesta<ResultadoCambioUbicacion[]>,
): Respuesta & { resultados?: ResultadoCambioUbicacion[] } {
  const resultados = resultadosOf(respuesta)
  if (!resultados) return respuesta
  const lines = resultados.map(({ Resultado, Mensaje, UnidadLogistica }) => {
    const verdict = Resultado ? t('production.locations.summaryPopup.list.title.accepted') : Mensaje
    return `${UnidadLogistica?.NumeroSerie || UnidadLogistica?.CodigoBarrasPale || '–'}: ${verdict}`
  })
  const Valor = respuesta.Valor && resultados.every(({ Resultado }) => Resultado)
  if (!Valor) lines.unshift(t('production.info.notAllLocationsChanged'))
  return { Valor, Mensaje: lines.join('\n'), resultados }
}

/**
 * Only the moves that were in the queue `before` the request can leave it. None does, and it gives false, if the queue
 * was wiped meanwhile, or changed by the reply to another request.
 */
function changeQueue(
  before: MovimientoPendiente[],
  change: (queue: MovimientoPendiente[]) => MovimientoPendiente[],
) {
  const queue = obtenerMovimientosDeAlmacenPendientes()
  const isAsBefore = JSON.stringify(queue.slice(0, before.length)) === JSON.stringify(before)
  return isAsBefore && guardarMovimientosDeAlmacenPendientes(change(queue))
}

const ProcesarResultadosCambiosDeUbicacion = (
  resultados: ResultadoCambioUbicacion[],
  sent: MovimientoPendiente[],
) => changeQueue(sent, queue => settleMoves(queue, sent.length, resultados))

interface Synchronized extends Respuesta {
  resultados?: ResultadoCambioUbicacion[]
  /** Another reply has changed the queue meanwhile, and what was sent may still be in it. */
  isLeftBehind?: boolean
}

/** Sending a queue again after a lost reply does no harm: each pallet ends at its last destination. */
export async function sendPendingMoves(): Promise<Synchronized> {
  const sent = obtenerMovimientosDeAlmacenPendientes()
  // The reply to an earlier try may have emptied it while the user was asked.
  if (!sent.length) return { Valor: true, Mensaje: null }
  const respuesta = await callSincronizarMovimientosCambioUbicacion(sent)
  const isQueueChanged =
    respuesta.Valor === true
      ? changeQueue(sent, queue => queue.slice(sent.length))
      : ProcesarResultadosCambiosDeUbicacion(resultadosOf(respuesta) ?? [], sent)
  return { ...withResults(respuesta), isLeftBehind: !isQueueChanged }
}

/** Moves pallets at once. What was queued for them earlier is overtaken, and would carry them back. */
export async function sendMove(pales: (ReferenciaPale & { Id: number })[], destino: Ubicacion) {
  const before = obtenerMovimientosDeAlmacenPendientes()
  try {
    const respuesta = await callCambiarUbicacion(ObtenerCadenaIds(pales), destino.Id)
    if (!respuesta.Valor) return withResults(respuesta)
    const moved = resultadosOf(respuesta)?.filter(({ Resultado }) => Resultado)
    if (!moved) throw new UnreadableReply('The reply has no results')
    if (before.length) ProcesarResultadosCambiosDeUbicacion(moved, before)
    return withResults(respuesta)
  } catch (error) {
    const mayBeDone = !wasNotDone(error) && !refusalOf(error)
    if (before.length && mayBeDone)
      changeQueue(before, queue => redirectMoves(queue, before.length, pales, destino))
    throw error
  }
}

const background: Screen = { shows: () => null, isInFront: () => false, reload() {}, loadedAt: () => 0 }
let retry: ReturnType<typeof setTimeout> | undefined
/** A page, a start or a sign-in asks for tries. A reply that changes the queue ends them all, however late it comes. */
let asked = 0
let answered = 0

/** As soon as the device is online. It is repeated until the ERP has answered, and tells only a refusal. */
export async function SincronizacionDeCambiosDeUbicacionPendientes() {
  if (answered === asked || !obtenerMovimientosDeAlmacenPendientes().length) return
  if (!connectivity.isOnline() || isLocked(MOVES)) return tryLater()
  const own = asked
  const what = t('production.locations.pendingMovementsPopup.title')
  const run = runTap(background, what, MOVES)
  run.tap.isRetried = true
  // Should one that hung still be answered, the user is told that it came last.
  for (const earlier of earlierThan(run.tap)) earlier.overtakenBy = run.tap
  async function send() {
    run.note(what, 'unanswered')
    const call = () => sendPendingMoves().catch(refusalOrThrow<Synchronized>)
    const { reply, error } = await run.step(call, { background: true }, true)
    if (reply) run.note(what, reply.Valor ? 'done' : { reason: reasonOf(reply) })
    const isOver = !!reply && !reply.isLeftBehind
    if (isOver && own > answered) {
      answered = own
      run.tap.isRetried = reply.Valor // The pallets that were refused are still where they were.
      // It is told at once: the later tries may never be answered.
      while (run.tap.overtakenBy?.isRetried) run.tap.overtakenBy = run.tap.overtakenBy.overtakenBy
    }
    await run.end(undefined)
    return isOver || wasNotDone(error) // Without a token it waits for the next sign-in.
  }
  const isAnswered = await Promise.race([send(), run.released])
  if (!isAnswered) tryLater()
}

/** The timer outlives the page and the sign-in. A start or a sign-in sets it anew. */
export function ProgramarSincronizacionDeCambiosDeUbicacionPendientes() {
  asked++
  tryLater()
}

function tryLater() {
  retry ??= setTimeout(() => {
    retry = undefined
    void SincronizacionDeCambiosDeUbicacionPendientes()
  }, RETRY_MS)
}
