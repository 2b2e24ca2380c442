import type { Entidad } from '@tillora/common/entidad'
import type { Articulo } from '@tillora/common/traceability/articulo'

export const decimalsOf = (producto: Articulo | null) => producto?.PrecisionPrecios ?? 2

/** By moving the point in its text: multiplied, 1.005 falls short of its half. */
export const roundPrecio = (precio: number, decimals: number) =>
  Math.round(Number(`${precio.toFixed(10)}e${decimals}`)) / 10 ** decimals

/** Undefined for what is no price with so many decimals. */
export function parsePrecio(typed: string, decimals: number) {
  const text = typed.replace(',', '.')
  return new RegExp(`^\\d+(\\.\\d{0,${decimals}})?$`).test(text) ? Number(text) : undefined
}

export const isKilo = (unidad?: Entidad | null) => /^kgr?$/i.test(unidad?.Codigo ?? '')

export const usualUnidad = (unidades: Entidad[]) => unidades.findLast(isKilo) ?? unidades[0] ?? null
