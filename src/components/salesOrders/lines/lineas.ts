/*
 * Pure helpers for the lines of an order: they sort lines into kinds, give out temporary ids and
 * pallet numbers, and replace, remove or group lines. Lines are matched by their key, so an
 * unsaved line needs an `IdTemporal` that is unique among the unsaved ones. The list helpers
 * return new arrays and leave the given ones as they were.
 */
import { TipoLinea, type LineaPedidoVenta } from '@tillora/common/sales/pedidoVenta'
import { deepToRaw } from '@/js/utils/deepToRaw'

export type LineKind = 'complete' | 'mixed' | 'text'
type Identity = Pick<LineaPedidoVenta, 'Id' | 'IdTemporal'>

export function kindOf(linea: LineaPedidoVenta): LineKind {
  if (linea.TipoLinea !== TipoLinea.Producto) return 'text'
  return linea.PaleMixto ? 'mixed' : 'complete'
}

/** The ERP may send any `IdTemporal` on its lines, so it counts only on unsaved ones. */
export const keyOf = ({ Id, IdTemporal }: Identity) => (Id ? `${Id}` : `new ${IdTemporal}`)

/**
 * One above the highest number in use, and at least the count of the order's lines. Lines with 0,
 * 5 and none give max(3, 1, 6, 0) = 6.
 */
export const nextIdTemporal = (ofOrder: LineaPedidoVenta[], ofMixedPallet: LineaPedidoVenta[] = []) =>
  Math.max(ofOrder.length, ...[...ofOrder, ...ofMixedPallet].map(({ IdTemporal }) => (IdTemporal ?? -1) + 1))

/**
 * Gaps are not filled: pallets 1 and 3 give 4. Without any mixed pallet it is 1, as 0 means that a
 * line is on none.
 */
export const nextPaleMixto = (lineas: LineaPedidoVenta[]) =>
  Math.max(0, ...lineas.map(({ PaleMixto }) => PaleMixto || 0)) + 1

export const asNewLineas = (lineas: LineaPedidoVenta[], firstIdTemporal: number) =>
  lineas.map((linea, place): LineaPedidoVenta => ({
    ...deepToRaw(linea),
    Id: 0,
    IdTemporal: firstIdTemporal + place,
    LineaEditada: false,
  }))

export const replaceLinea = (lineas: LineaPedidoVenta[], edited: LineaPedidoVenta) =>
  lineas.map(linea => (keyOf(linea) === keyOf(edited) ? edited : linea))

export const withoutLineas = (lineas: LineaPedidoVenta[], gone: Identity[]) =>
  lineas.filter(linea => !gone.map(keyOf).includes(keyOf(linea)))

/** Complete pallets, texts, then each mixed pallet as it first occurs. Lines of an unknown type are in none. */
export function groupLineas(lineas: LineaPedidoVenta[]) {
  const products = lineas.filter(linea => linea.TipoLinea === TipoLinea.Producto)
  // The empty array drops lines without a pallet number, and the set keeps the order of first
  // occurrence.
  const mixedNumbers = new Set(products.flatMap(({ PaleMixto }) => PaleMixto || []))
  const group = (kind: LineKind, items: LineaPedidoVenta[], PaleMixto = 0) => ({ kind, PaleMixto, items })
  return [
    group(
      'complete',
      products.filter(({ PaleMixto }) => !PaleMixto),
    ),
    group(
      'text',
      lineas.filter(linea => linea.TipoLinea === TipoLinea.Texto),
    ),
    ...[...mixedNumbers].map(number =>
      group(
        'mixed',
        products.filter(({ PaleMixto }) => PaleMixto === number),
        number,
      ),
    ),
  ].filter(({ items }) => items.length)
}

/**
 * A composed article is named by its components of `Orden` 2, any other by its own name.
 */
export const productNamesOf = ({ Articulo }: LineaPedidoVenta) =>
  Articulo?.Composicion
    ? Articulo.Composicion.Componentes.filter(({ Orden }) => Orden === 2).map(({ Nombre }) => Nombre)
    : [Articulo?.Nombre]
