import type { Entidad } from '@tillora/common/entidad'
import type { Articulo } from '@tillora/common/traceability/articulo'

export const decimalsOf = (producto: Articulo | null) => producto?.PrecisionPrecios ?? 2

/** Undefined for what is no price with so many decimals. */
export function parsePrecio(typed: string, decimals: number) {
  const text = typed.replace(',', '.')
  return new RegExp(`^\\d+(\\.\\d{0,${decimals}})?$`).test(text) ? Number(text) : undefined
}

export const isKilo = (unidad?: Entidad | null) => /^kgr?$/i.test(unidad?.Codigo ?? '')

export const usualUnidad = (unidades: Entidad[]) => unidades.findLast(isKilo) ?? unidades[0] ?? null
