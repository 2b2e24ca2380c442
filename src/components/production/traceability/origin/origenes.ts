import { FAMILIA_IMPORTACION, type VolcadosPorArticuloNumeroSerie } from '@tillora/common/traceability/pale'
import type { Partida } from '@tillora/common/traceability/partida'
import { deepToRaw } from '@/js/utils/deepToRaw'

/** A source pallet. The containers taken from a batch are that batch's `Cantidad`. */
export type Origen = VolcadosPorArticuloNumeroSerie

/** What one quantity stands for: one batch of imported fruit, or else all the batches of the pallet. */
export interface LineaOrigen {
  origen: Origen
  partidas: Partida[]
}

/** Containers chosen among the dumped pallets, by `claveDe`. A batch moved back to 0 stays chosen. */
export type Elegidas = Record<string, number>

export const claveDe = (origen: Origen, partida: Partida) => `${origen.Id}-${partida.Id}`
export const numeroSerieDe = (origen: Origen) => origen.ArticuloNumeroSerie?.NumeroSerie ?? ''
export const esImportacion = (origen?: Origen) =>
  origen?.TipoArticuloFamiliaConfeccion === FAMILIA_IMPORTACION

const entradasDe = (origen: Origen) => origen.ArticuloNumeroSerie?.DatosOrigen ?? []
export const partidasAsignadas = (origen: Origen) => entradasDe(origen).map(({ Partida }) => Partida)
export const partidasVolcadas = (origen: Origen) =>
  (origen.MercanciaColaVolcado ?? []).map(({ Partidas }) => Partidas)

export const lineasDe = (origenes: Origen[], partidasDe: (origen: Origen) => Partida[]) =>
  origenes.flatMap((origen): LineaOrigen[] =>
    esImportacion(origen)
      ? partidasDe(origen).map(partida => ({ origen, partidas: [partida] }))
      : [{ origen, partidas: partidasDe(origen) }],
  )

export function ponerCantidad(partidas: Partida[], cantidad: number) {
  for (const partida of partidas) partida.Cantidad = cantidad
}

/** The family of the list's first pallet says how all of them count. */
function envasesDe(origen: Origen, [primero]: Origen[]) {
  const partidas = partidasAsignadas(origen).slice(0, esImportacion(primero) ? undefined : 1)
  return partidas.reduce((suma, { Cantidad }) => suma + (Cantidad ?? 0), 0)
}

export const contarEnvases = (origenes: Origen[]) =>
  origenes.reduce((suma, origen) => suma + envasesDe(origen, origenes), 0)

/** For imported fruit the ERP reports the containers beside each batch, not in it. */
export function recienCargados(respuesta: Origen[]) {
  const origenes = deepToRaw(respuesta)
  if (esImportacion(origenes[0]))
    for (const entrada of origenes.flatMap(entradasDe)) entrada.Partida.Cantidad = entrada.CantidadEnvases
  return origenes
}

export const paraGuardar = (origenes: Origen[]) =>
  origenes.map(origen => ({
    ...origen,
    ArticuloNumeroSerie: origen.ArticuloNumeroSerie && {
      ...origen.ArticuloNumeroSerie,
      CantidadEnvases: envasesDe(origen, origenes),
    },
  }))

/** Changes the list. A source pallet goes with its last line. */
export function quitarLinea(origenes: Origen[], { origen, partidas }: LineaOrigen) {
  const seVa = ({ Id }: Partida) => partidas.some(partida => partida.Id === Id)
  const quedan = entradasDe(origen).filter(({ Partida }) => !partidas.includes(Partida))
  ponerCantidad(partidasVolcadas(origen).filter(seVa), 0)
  // Not by Id: the batches of one dumped pallet may have been added one by one.
  if (!quedan.length) origenes.splice(origenes.indexOf(origen), 1)
  else if (origen.ArticuloNumeroSerie) origen.ArticuloNumeroSerie.DatosOrigen = quedan
}

/** A dumped pallet that is an origin already is offered only for its other batches, one by one. */
export const volcadosPorOfrecer = (volcados: Origen[], origenes: Origen[]) =>
  volcados.flatMap((volcado): Origen[] => {
    const asignadas = origenes
      .filter(origen => numeroSerieDe(origen) === numeroSerieDe(volcado))
      .flatMap(partidasAsignadas)
    if (!asignadas.length) return [volcado]
    return (volcado.MercanciaColaVolcado ?? [])
      .filter(({ Partidas }) => !asignadas.some(({ Id }) => Id === Partidas.Id))
      .map(mercancia => ({ ...volcado, MercanciaColaVolcado: [mercancia] }))
  })

/** The dumped pallets with a chosen batch, as origins. */
export const volcadosElegidos = (volcados: Origen[], elegidas: Elegidas) =>
  deepToRaw(volcados).flatMap(volcado => {
    const partidas = partidasVolcadas(volcado).filter(partida => claveDe(volcado, partida) in elegidas)
    if (!partidas[0] || !volcado.ArticuloNumeroSerie) return []

    for (const partida of partidas) partida.Cantidad = elegidas[claveDe(volcado, partida)]
    // The entries that it came with stand first, and outside imports only the first one counts.
    if (!esImportacion(volcado)) ponerCantidad(partidasAsignadas(volcado), partidas[0].Cantidad ?? 0)
    // The very batch of the merchandise, so that a later change of its quantity shows in both.
    const nuevas = partidas.map(Partida => ({ Id: 0, Partida }))
    volcado.ArticuloNumeroSerie.DatosOrigen = [...entradasDe(volcado), ...nuevas]
    return [volcado]
  })
