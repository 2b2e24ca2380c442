import { isOfTipo } from '@tillora/common/traceability/existencias'
import type { AcumuladoExistencias, ExistenciaAMover } from '@tillora/common/warehouse/acumulado'
import { newEntry } from '@/composables/useErpCall'
import { roundTo } from '@/js/utils/number'
import { shareOut, sumOf, tidy } from '../quantities'

type SameRow = (a: ExistenciaAMover, b: ExistenciaAMover) => boolean

/** A line as it is listed: with nothing chosen. */
export const UpdateCantidadFinal = (linea: AcumuladoExistencias): ExistenciaAMover => ({
  ...linea,
  checked: false,
  Seleccion: 0,
  CantidadFinal: 0,
  CantidadTotal: linea.Cantidad,
})

export const chosenOf = (lineas: ExistenciaAMover[]) => sumOf(lineas, ({ Seleccion }) => Seleccion)
/** The most that can be chosen. */
export const totalOf = (lineas: ExistenciaAMover[]) => sumOf(lineas, ({ CantidadTotal }) => CantidadTotal)

export function choose(linea: ExistenciaAMover, quantity: number) {
  linea.Seleccion = Math.max(0, Math.min(quantity, linea.CantidadTotal))
  if (!linea.checked) linea.entry = newEntry()
  linea.checked = linea.Seleccion > 0
  linea.isShared = false
}

/** A whole line is taken exactly; only a part is rounded. */
export const chooseRounded = (linea: ExistenciaAMover, quantity: number, round: (part: number) => number) =>
  choose(linea, quantity >= tidy(linea.CantidadTotal) ? Infinity : round(quantity))

export function chooseAmong(lineas: ExistenciaAMover[], quantity: number) {
  for (const { linea, cantidad } of shareOut(lineas, quantity)) {
    choose(linea, cantidad)
    linea.isShared = true
  }
}

/**
 * The chosen lines as they go to a location. Loose goods that lie there already stay. Unless their place was chosen, as
 * much comes from the others of their row: whoever fills up a shelf has not brought what was on it.
 */
export function movedTo(idUbicacion: number, lineas: ExistenciaAMover[], isSameRow: SameRow) {
  const isThere = ({ Ubicacion, UnidadContenedora }: ExistenciaAMover) =>
    !UnidadContenedora && Ubicacion?.Id === idUbicacion
  const moved = lineas.map(linea => ({ ...linea }))
  const others = moved.filter(linea => !isThere(linea))
  for (const linea of moved.filter(isThere)) {
    let missing = linea.isShared ? linea.Seleccion : 0
    choose(linea, 0)
    for (const other of others.filter(other => missing && isSameRow(other, linea))) {
      const before = other.Seleccion
      chooseRounded(other, tidy(before + missing), tidy)
      if (!before) other.entry = linea.entry // The same choice, from another place.
      missing = tidy(missing + before - other.Seleccion)
    }
  }
  return moved.filter(({ checked }) => checked)
}

/** A line that lies in no logistic unit is a unit by itself. */
export const unitOf = ({ Id, UnidadContenedora }: AcumuladoExistencias) =>
  UnidadContenedora ? (`pale:${UnidadContenedora.Id}` as const) : (`existencia:${Id}` as const)

const isPalet = ({ Articulo }: ExistenciaAMover) => isOfTipo(Articulo, 'Palet')
const isEnvase = ({ Articulo }: ExistenciaAMover) => isOfTipo(Articulo, 'Envase')
const isProducto = ({ Articulo }: ExistenciaAMover) => isOfTipo(Articulo, 'Producto')
export const isWhole = ({ Seleccion, CantidadTotal }: ExistenciaAMover) => Seleccion >= CantidadTotal

/** The lines that tell how much of a pallet's load is chosen. */
const loadOf = (unit: ExistenciaAMover[]) =>
  [unit.filter(isEnvase), unit.filter(isProducto)].find(lineas => lineas.length) ?? []

/** Whether changing this line would part a pallet from some of its load. */
export const leavesLoadBehind = (linea: ExistenciaAMover, unit: ExistenciaAMover[]) =>
  isPalet(linea) && !loadOf(unit).every(isWhole)

/** The containers of a product, or the other way round. Where a batch has as many of each, they come in the same order. */
function partnerOf(linea: ExistenciaAMover, unit: ExistenciaAMover[]) {
  const ofPartida = unit.filter(({ Partida }) => Partida?.Id === linea.Partida?.Id)
  const kinds = [ofPartida.filter(isProducto), ofPartida.filter(isEnvase)]
  const own = kinds.find(lineas => lineas.includes(linea))
  const partners = (own && kinds.find(lineas => lineas !== own)) ?? []
  const place = own?.length === partners.length ? own.indexOf(linea) : 0
  return partners[place] ?? unit.find(other => other !== linea && !isPalet(other))
}

function shareOf(partner: ExistenciaAMover, linea: ExistenciaAMover) {
  if (!linea.checked) return 0
  if (isWhole(linea)) return Infinity
  const share = (linea.Seleccion * partner.CantidadTotal) / linea.CantidadTotal
  return isProducto(partner) ? roundTo(share, 2) : Math.ceil(tidy(share))
}

/** Product and containers go in proportion, and the pallet only with the last of them. */
export function AjustarAcumulados(linea: ExistenciaAMover, unit: ExistenciaAMover[], quantity: number) {
  chooseRounded(linea, quantity, Math.trunc)
  if (isPalet(linea)) return

  const partner = partnerOf(linea, unit)
  if (partner) choose(partner, shareOf(partner, linea))

  const palet = unit.find(isPalet)
  const load = loadOf(unit)
  if (palet) choose(palet, (load.length ? load : [linea]).every(isWhole) ? 1 : 0)
}
