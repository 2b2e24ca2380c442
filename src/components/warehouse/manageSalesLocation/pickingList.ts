/*
 * Turns the list of goods to collect, as the ERP sends it, into entries by article and location,
 * and turns a picked portion back into the elements that are written. `BuildPickingList` comes
 * first; the limits, rows and elements are all worked out from the entries it makes. The remaining
 * functions give a document its heading, its wording in messages and its subject key. Nothing here
 * keeps state, and the incoming list is left unchanged.
 */
import { groupBy } from '@tillora/common/objects'
import type { Articulo } from '@tillora/common/traceability/articulo'
import type { Ubicacion } from '@tillora/common/traceability/ubicacion'
import type { ExistenciaDeLista } from '@tillora/common/warehouse/acumulado'
import {
  OrigenLista,
  type ElementoRecoleccionPicking,
  type ExistenciasUbicacionParaRecoleccion as Entry,
  type ListaDeUbicacionesParaRecoleccion,
  type MercanciaListaDeUbicacionesParaRecoleccion as Mercancia,
  type PickingList,
} from '@tillora/common/warehouse/listas'
import { containsTyped } from '@/components/common/search/searchRecords'
import type { Subject } from '@/composables/useErpCall'
import { t } from '@/js/i18n'
import { numberOf, type DocumentHeading, type ListRow, type LocatedRow } from '../locationLists/listRows'
import type { Portion } from '../locationLists/PortionField.vue'
import { shareOut, sumOf, tidy } from '../quantities'

/**
 * Missing quantities count as zero. The result is negative when more was picked than asked: 10
 * asked and 12 picked gives -2. `tidy` removes the floating-point remainder, so 10.1 - 10 gives
 * 0.1.
 */
export const leftToPick = ({ Cantidad, CantidadPosicionadaAlmacenDestino: picked }: Mercancia) =>
  tidy((Cantidad ?? 0) - (picked ?? 0))

/**
 * An article without a default location is never overstock, nor is stock in a mobile warehouse,
 * wherever it lies.
 */
const isOverstock = ({ Almacen, Ubicacion, UbicacionDefectoArticulo: byDefault }: ExistenciaDeLista) =>
  !Almacen?.AlmacenMovil && !!byDefault && byDefault.Id !== Ubicacion?.Id

/**
 * One entry for each article and location. Where several lines ask for the article, each lists its stock, and the entry
 * stands for the first of them that has something left.
 */
export function BuildPickingList(lista: ListaDeUbicacionesParaRecoleccion): PickingList {
  // Pairs each line with each of its stock lines that has a location and a quantity other than
  // zero. A line without an article makes no pair, so the rest of the list still shows.
  const offers = (lista.Lineas ?? []).flatMap(({ Articulo, ...rest }) => {
    const linea = Articulo && { ...rest, Articulo }
    return (rest.AcumuladoExistencias ?? []).flatMap(existencia =>
      linea && existencia.Ubicacion && existencia.Cantidad
        ? { linea, existencia, ubicacion: existencia.Ubicacion }
        : [],
    )
  })
  // The space keeps the ids apart: article 1 at location 23 and article 12 at location 3 would
  // otherwise share a key.
  const groups = groupBy(offers, ({ linea, ubicacion }) => `${linea.Articulo.Id} ${ubicacion.Id}`)
  const Lineas = [...groups.values()].map((group): Entry => {
    const first = group[0]!
    // If every line is already picked, the first one stands, so the entry stays in the list as
    // finished.
    const { linea } = group.find(offer => leftToPick(offer.linea) > 0) ?? first
    // The other lines repeat the same stock, so adding theirs would count it twice. Comparing the
    // `linea` object works because the pairs of one line share one object, and it needs no ids on
    // the stock.
    const existencias = group.flatMap(offer => (offer.linea === linea ? offer.existencia : []))
    return {
      MercanciaListaDeUbicacionesParaRecoleccion: { ...linea, AcumuladoExistencias: [] },
      Ubicacion: first.ubicacion,
      CantidadDisponibleUbicacion: sumOf(existencias, ({ Cantidad }) => Cantidad),
      AcumuladoExistencias: existencias,
      UbicadoEnUbicacionPorDefecto: isOverstock(first.existencia),
    }
  })
  // Goes by article and not by line: a line without stock of its own is not reported as lacking
  // stock when another line of the same article has some.
  const inStock = new Set(offers.map(({ linea }) => linea.Articulo.Id))
  const LineasSinExistencias = (lista.Lineas ?? []).filter(
    ({ Articulo }) => Articulo && !inStock.has(Articulo.Id),
  )
  return { ...lista, Lineas, LineasSinExistencias }
}

export const articuloOf = (entry: Entry) => entry.MercanciaListaDeUbicacionesParaRecoleccion.Articulo

export const isNamed = (articulo: Articulo | null, text: string) => containsTyped(articulo?.Nombre, text)

/**
 * The smaller of what is left to pick and what lies here, never below zero. With 10 asked and 4
 * picked, 8 here allows 6 and 3 here allows 3; with 12 picked, nothing is allowed.
 */
export const maximumOf = (entry: Entry) =>
  Math.max(
    0,
    Math.min(leftToPick(entry.MercanciaListaDeUbicacionesParaRecoleccion), entry.CantidadDisponibleUbicacion),
  )

/**
 * Stock without a serial number sorts as ten zeros. The comparison is by text, so "10" comes
 * before "9".
 */
const serialOf = ({ NumeroSerie }: ExistenciaDeLista) => NumeroSerie || '0000000000'
export const CompareSerialNumbers = (a: ExistenciaDeLista, b: ExistenciaDeLista) =>
  serialOf(a).localeCompare(serialOf(b))

/** A serial number takes its whole stock line; a quantity draws on the lines in their order. */
export function elementosOf(
  entry: Entry,
  { cantidad, existencia }: Omit<Portion, 'entry'>,
  UbicacionDestino: Ubicacion,
) {
  // Infinity makes the chosen stock line give all it has, whatever `cantidad` says.
  const shares = existencia
    ? shareOut([existencia], Infinity)
    : shareOut(entry.AcumuladoExistencias, cantidad)
  // Shares of zero or less are left out, so no element is written for a stock line that gives
  // nothing.
  return shares
    .filter(share => share.cantidad > 0)
    .map((share): ElementoRecoleccionPicking => ({
      MercanciaListaDeUbicacionesParaRecoleccion: entry.MercanciaListaDeUbicacionesParaRecoleccion,
      Existencia: share.linea,
      Cantidad: share.cantidad,
      UbicacionDestino,
    }))
}

/**
 * Both quantities must be known before a row is complete. `leftToPick` reads null as zero, so
 * without these checks a line with no quantities at all would look finished.
 */
export const mercanciaRowOf = (linea: Mercancia): ListRow => ({
  articulo: linea.Articulo,
  done: linea.CantidadPosicionadaAlmacenDestino ?? 0,
  total: linea.Cantidad ?? 0,
  isComplete: linea.Cantidad != null && linea.CantidadPosicionadaAlmacenDestino != null && !leftToPick(linea),
  stock: linea.CantidadDisponibleAlmacenOrigen ?? 0,
})

/**
 * `stock` must come after the spread: it replaces the figure for the whole source warehouse with
 * what lies at this location.
 */
export const entryRowOf = (entry: Entry): LocatedRow => ({
  ...mercanciaRowOf(entry.MercanciaListaDeUbicacionesParaRecoleccion),
  ubicacion: entry.Ubicacion,
  stock: entry.CantidadDisponibleUbicacion,
  warning: entry.UbicadoEnUbicacionPorDefecto ? t('salesPicking.overstock') : undefined,
})

export const isForPedido = (lista: Omit<ListaDeUbicacionesParaRecoleccion, 'Lineas'> | null) =>
  !!lista?.DocumentoOrigen && lista.TipoDocumentoOrigen === OrigenLista.PedidoVenta

/**
 * A document of origin gives its own number to the heading; without one the list's number is used.
 * The name is empty for an origin type that has no wording here, and only a sales order adds the
 * customer as `party`.
 */
export function pickingHeadingOf(lista: Omit<ListaDeUbicacionesParaRecoleccion, 'Lineas'>): DocumentHeading {
  const { TipoDocumentoOrigen: tipo, DocumentoOrigen: origen } = lista
  const number = numberOf(origen ?? lista)
  if (!origen) return { name: tipo === OrigenLista.Ninguno ? t('salesPicking.list', { number }) : '' }
  if (isForPedido(lista))
    return { name: t('salesPicking.order', { number }), party: origen.Cliente?.Sujeto?.NombreCompleto }
  return { name: tipo === OrigenLista.ParteProduccion ? t('salesPicking.part', { number }) : '' }
}

/** The document as a sentence names it. */
export function documentWordsOf(lista: PickingList) {
  const number = numberOf(lista.DocumentoOrigen ?? lista)
  if (!lista.DocumentoOrigen) return t('salesPicking.words.list', { number })
  return lista.TipoDocumentoOrigen === OrigenLista.ParteProduccion
    ? t('salesPicking.words.part', { number })
    : t('salesPicking.words.order', { number })
}

/**
 * Names what the list is about: the order or the part it comes from, or the list itself when it
 * has no origin. The index and the details both take their subject from here, so the same document
 * gives the same key in both.
 */
export function pickingSubjectOf(lista: PickingList | null): Subject | undefined {
  if (!lista) return
  if (!lista.DocumentoOrigen) return `listaRecoleccion:${lista.Id}`
  return isForPedido(lista) ? `pedidoVenta:${lista.DocumentoOrigen.Id}` : `parte:${lista.DocumentoOrigen.Id}`
}
