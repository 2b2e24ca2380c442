import type {
  MovimientoPendiente,
  ReferenciaPale,
  ResultadoCambioUbicacion,
  Ubicacion,
} from '@tillora/common/traceability/ubicacion'

const isOf = ({ ElementoMover }: MovimientoPendiente, pale: ReferenciaPale | null) =>
  (['NumeroSerie', 'CodigoBarrasPale'] as const).some(
    field => ElementoMover[field] && ElementoMover[field] === pale?.[field],
  )

/**
 * The queue after the ERP's verdicts on its first `sent` moves. A pallet's results belong to its sent moves in
 * order, counted from the end. A success takes the pallet's older moves along: they would carry it back.
 */
export function settleMoves(queue: MovimientoPendiente[], sent: number, results: ResultadoCambioUbicacion[]) {
  const judged = new Set<number>()
  const done = new Set<number>()
  const refusals: ResultadoCambioUbicacion[] = []

  for (const result of [...results].reverse()) {
    const own = queue.flatMap((move, at) =>
      at < sent && !judged.has(at) && isOf(move, result.UnidadLogistica) ? at : [],
    )
    const latest = own.at(-1)
    if (latest === undefined || done.has(latest)) continue
    judged.add(latest)
    if (result.Resultado) own.forEach(at => done.add(at))
    else refusals.push(result)
  }

  return queue.flatMap((move, at) => {
    if (done.has(at)) return []
    const refusal = at < sent && refusals.find(({ UnidadLogistica }) => isOf(move, UnidadLogistica))
    if (!refusal) return move
    const FechaEstado = new Date().toISOString()
    return { ...move, UltimoIntentoSincronizacion: { MensajeError: refusal.Mensaje, FechaEstado } }
  })
}

/** The first `sent` moves when nobody knows whether the ERP has moved these pallets: what waits for them ends there too. */
export const redirectMoves = (
  queue: MovimientoPendiente[],
  sent: number,
  pales: ReferenciaPale[],
  UbicacionDestino: Ubicacion,
) =>
  queue.map((move, at) =>
    at < sent && pales.some(pale => isOf(move, pale)) ? { ...move, UbicacionDestino } : move,
  )
