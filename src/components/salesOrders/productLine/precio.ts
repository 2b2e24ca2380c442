import { sameRecord, type Entidad } from '@tillora/common/entidad'
import type { LineaPedidoVenta } from '@tillora/common/sales/pedidoVenta'
import type { Articulo } from '@tillora/common/traceability/articulo'

/** A stored line keeps its price while it keeps its product, though that may be said to have fewer. */
export function decimalsOf(producto: Articulo | null, stored?: LineaPedidoVenta | null) {
  const usual = producto?.PrecisionPrecios ?? 2
  if (!sameRecord(producto, stored?.Articulo)) return usual
  return Math.max(usual, `${stored?.Precio ?? 0}`.split('.')[1]?.length ?? 0)
}

/** Undefined for what is no price with so many decimals. */
export function parsePrecio(typed: string, decimals: number) {
  const text = typed.replace(',', '.')
  return new RegExp(`^\\d+(\\.\\d{0,${decimals}})?$`).test(text) ? Number(text) : undefined
}

export const isKilo = (unidad?: Entidad | null) => /^kgr?$/i.test(unidad?.Codigo ?? '')

export const usualUnidad = (unidades: Entidad[]) => unidades.findLast(isKilo) ?? unidades[0] ?? null
