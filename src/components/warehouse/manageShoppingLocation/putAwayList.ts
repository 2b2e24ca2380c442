/*
 * Prepares a list of goods to put away for display and answers what is left to place.
 * `workingCopyOf` comes first: it guarantees a location on every line, which the other functions
 * rely on, and adds rows for goods that were placed elsewhere. `lineaToPlace` then picks the line
 * to work on for an article, and `leftOf` and `mayAdd` build on that choice. The functions keep no
 * state and return new objects.
 */
import {
  OrigenLista,
  type LineaUbicada,
  type ListaDeUbicaciones,
  type ListaUbicada,
} from '@tillora/common/warehouse/listas'
import type { Subject } from '@/composables/useErpCall'
import { t } from '@/js/i18n'
import { numberOf, type DocumentHeading, type LocatedRow } from '../locationLists/listRows'
import { tidy } from '../quantities'

/** Goods of a line that lie elsewhere show at their location, as fully placed. */
const placedElsewhere = (linea: LineaUbicada): LineaUbicada[] =>
  (linea.MercanciaPosicionada ?? []).flatMap(
    ({ Ubicacion, Cantidad, UbicacionDefectoArticulo: byDefault }) =>
      Ubicacion && Ubicacion.Id !== linea.Ubicacion.Id
        ? {
            ...linea,
            Ubicacion,
            CantidadPosicionar: Cantidad,
            CantidadPosicionada: Cantidad,
            UbicadoEnUbicacionPorDefecto: !byDefault || byDefault.Id === Ubicacion.Id,
          }
        : [],
  )

/**
 * Rows for goods placed elsewhere are copies of their line and keep its `Id`, so an `Id` can occur
 * more than once in the result. A line at location 1 with 2 pieces at location 2 gives a second
 * row there, with 2 of 2 placed.
 */
export function workingCopyOf(lista: ListaDeUbicaciones): ListaUbicada {
  // A line whose location is missing or has id 0 is dropped. Where the list does not say whether
  // the location is the default one, it is taken to be, so no warning shows.
  const planned = (lista.Lineas ?? []).flatMap(({ Ubicacion, ...linea }) =>
    Ubicacion && Ubicacion.Id > 0
      ? { ...linea, Ubicacion, UbicadoEnUbicacionPorDefecto: linea.UbicadoEnUbicacionPorDefecto ?? true }
      : [],
  )
  // Planned lines come first, so an article's planned line is found before its copies when nothing
  // is left to place.
  return { ...lista, Lineas: [...planned, ...planned.flatMap(placedElsewhere)] }
}

/**
 * Missing quantities count as zero, and the result is negative when more was placed than planned.
 */
export const leftToPlace = ({ CantidadPosicionar, CantidadPosicionada }: LineaUbicada) =>
  tidy((CantidadPosicionar ?? 0) - (CantidadPosicionada ?? 0))

/**
 * Done means exactly nothing left on every line, so 11 placed of 10 keeps the list at "now". A
 * list without lines counts as done.
 */
export function stateOf({ Lineas }: ListaUbicada) {
  if (Lineas.every(linea => leftToPlace(linea) === 0)) return 'done'
  return Lineas.some(({ CantidadPosicionada }) => CantidadPosicionada) ? 'now' : 'wait'
}

/** The article's first line with something left to place, else its first. */
export function lineaToPlace(lineas: LineaUbicada[], idArticulo?: number) {
  const own = lineas.filter(({ Articulo }) => Articulo && Articulo.Id === idArticulo)
  return own.find(linea => leftToPlace(linea) > 0) ?? own[0]
}

/**
 * Gives 0 both for an article that has no line and for one that is fully placed; `mayAdd`
 * therefore checks for the line itself first.
 */
export function leftOf(lineas: LineaUbicada[], idArticulo?: number) {
  const linea = lineaToPlace(lineas, idArticulo)
  return linea ? leftToPlace(linea) : 0
}

/** Whether an article can come to a location only as an addition. What went there before does not keep the rest away. */
export const mayAdd = (allLineas: LineaUbicada[], lineasHere: LineaUbicada[], idArticulo: number) =>
  !lineaToPlace(lineasHere, idArticulo) ||
  (leftOf(lineasHere, idArticulo) <= 0 && leftOf(allLineas, idArticulo) > 0)

/**
 * Unlike `stateOf`, a row with more placed than planned counts as complete.
 */
export const putAwayRowOf = (linea: LineaUbicada): LocatedRow => ({
  articulo: linea.Articulo,
  ubicacion: linea.Ubicacion,
  done: tidy(linea.CantidadPosicionada ?? 0),
  total: tidy(linea.CantidadPosicionar ?? 0),
  isComplete: leftToPlace(linea) <= 0,
  warning: linea.UbicadoEnUbicacionPorDefecto ? undefined : t('putAway.notAtDefault'),
})

export function putAwayHeadingOf(lista: ListaUbicada): DocumentHeading {
  const { TipoDocumentoOrigen: tipo, DocumentoOrigen: albaran } = lista
  // A purchase receipt is named by its own number and supplier. If the receipt itself is absent,
  // the name stays empty, since its type is not `Ninguno`.
  if (tipo === OrigenLista.AlbaranCompra && albaran)
    return {
      name: t('putAway.receipt', { number: numberOf(albaran) }),
      party: t('putAway.supplier', { name: albaran.Proveedor?.NombreProveedor ?? '' }),
    }
  return { name: tipo === OrigenLista.Ninguno ? t('putAway.list', { number: numberOf(lista) }) : '' }
}

/**
 * The key is built from the list's number and not from its `Id`; without a list there is no
 * subject.
 */
export const putAwaySubjectOf = (lista: ListaUbicada | null): Subject | undefined =>
  lista ? `listaUbicaciones:${numberOf(lista)}` : undefined
