import { FAMILIA_IMPORTACION, type VolcadosPorArticuloNumeroSerie } from '@tillora/common/traceability/pale'
import type { Partida } from '@tillora/common/traceability/partida'
import { deepToRaw } from '@/js/utils/deepToRaw'

/** A source pallet. The containers taken from a batch are that batch's `Cantidad`. */
export type Origen = VolcadosPorArticuloNumeroSerie

/** What one quantity stands for: one batch of imported fruit, or else all the batches of the pallet. */
export interface OrigenLine {
  origen: Origen
  partidas: Partida[]
}

/** Containers chosen among the dumped pallets, by `keyOf`. A batch moved back to 0 stays chosen. */
export type Chosen = Record<string, number>

export const keyOf = (origen: Origen, partida: Partida) => `${origen.Id}-${partida.Id}`
export const numeroSerieOf = (origen: Origen) => origen.ArticuloNumeroSerie?.NumeroSerie ?? ''
export const isImported = (origen?: Origen) => origen?.TipoArticuloFamiliaConfeccion === FAMILIA_IMPORTACION

const entriesOf = (origen: Origen) => origen.ArticuloNumeroSerie?.DatosOrigen ?? []
export const assignedPartidas = (origen: Origen) => entriesOf(origen).map(({ Partida }) => Partida)
export const dumpedPartidas = (origen: Origen) =>
  (origen.MercanciaColaVolcado ?? []).map(({ Partidas }) => Partidas)

export const linesOf = (origenes: Origen[], partidasOf: (origen: Origen) => Partida[]) =>
  origenes.flatMap((origen): OrigenLine[] =>
    isImported(origen)
      ? partidasOf(origen).map(partida => ({ origen, partidas: [partida] }))
      : [{ origen, partidas: partidasOf(origen) }],
  )

export function setQuantity(partidas: Partida[], cantidad: number) {
  for (const partida of partidas) partida.Cantidad = cantidad
}

/** The family of the list's first pallet says how all of them count. */
function envasesOf(origen: Origen, [first]: Origen[]) {
  const partidas = assignedPartidas(origen).slice(0, isImported(first) ? undefined : 1)
  return partidas.reduce((sum, { Cantidad }) => sum + (Cantidad ?? 0), 0)
}

export const countEnvases = (origenes: Origen[]) =>
  origenes.reduce((sum, origen) => sum + envasesOf(origen, origenes), 0)

/** For imported fruit the ERP reports the containers beside each batch, not in it. */
export function asLoaded(reply: Origen[]) {
  const origenes = deepToRaw(reply)
  if (isImported(origenes[0]))
    for (const entry of origenes.flatMap(entriesOf)) entry.Partida.Cantidad = entry.CantidadEnvases
  return origenes
}

export const toSave = (origenes: Origen[]) =>
  origenes.map(origen => ({
    ...origen,
    ArticuloNumeroSerie: origen.ArticuloNumeroSerie && {
      ...origen.ArticuloNumeroSerie,
      CantidadEnvases: envasesOf(origen, origenes),
    },
  }))

/** Changes the list. A source pallet goes with its last line. */
export function removeLine(origenes: Origen[], { origen, partidas }: OrigenLine) {
  const isLeaving = ({ Id }: Partida) => partidas.some(partida => partida.Id === Id)
  const remaining = entriesOf(origen).filter(({ Partida }) => !partidas.includes(Partida))
  setQuantity(dumpedPartidas(origen).filter(isLeaving), 0)
  // Not by Id: the batches of one dumped pallet may have been added one by one.
  if (!remaining.length) origenes.splice(origenes.indexOf(origen), 1)
  else if (origen.ArticuloNumeroSerie) origen.ArticuloNumeroSerie.DatosOrigen = remaining
}

/** A dumped pallet that is an origin already is offered only for its other batches, one by one. */
export const volcadosToOffer = (volcados: Origen[], origenes: Origen[]) =>
  volcados.flatMap((volcado): Origen[] => {
    const assigned = origenes
      .filter(origen => numeroSerieOf(origen) === numeroSerieOf(volcado))
      .flatMap(assignedPartidas)
    if (!assigned.length) return [volcado]
    return (volcado.MercanciaColaVolcado ?? [])
      .filter(({ Partidas }) => !assigned.some(({ Id }) => Id === Partidas.Id))
      .map(mercancia => ({ ...volcado, MercanciaColaVolcado: [mercancia] }))
  })

/** The dumped pallets with a chosen batch, as origins. */
export const chosenVolcados = (volcados: Origen[], chosen: Chosen) =>
  deepToRaw(volcados).flatMap(volcado => {
    const partidas = dumpedPartidas(volcado).filter(partida => keyOf(volcado, partida) in chosen)
    if (!partidas[0] || !volcado.ArticuloNumeroSerie) return []

    for (const partida of partidas) partida.Cantidad = chosen[keyOf(volcado, partida)]
    // The entries that it came with stand first, and outside imports only the first one counts.
    if (!isImported(volcado)) setQuantity(assignedPartidas(volcado), partidas[0].Cantidad ?? 0)
    // The very batch of the merchandise, so that a later change of its quantity shows in both.
    const added = partidas.map(Partida => ({ Id: 0, Partida }))
    volcado.ArticuloNumeroSerie.DatosOrigen = [...entriesOf(volcado), ...added]
    return [volcado]
  })
