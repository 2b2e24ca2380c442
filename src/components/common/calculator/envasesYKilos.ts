/*
 * Works out how many kilos a number of containers holds, and how many whole containers a number of
 * kilos fills. The weight of one container comes from the master data through
 * `ObtenerPesoPorEnvaseYProducto`, and both calculations give undefined for a weight that is null
 * or not finite.
 */
import type { Articulo, CantidadPorEnvase } from '@tillora/common/traceability/articulo'
import { findRecord, sameRecord } from '@tillora/common/entidad'

/** What the calculator reports. An emptied field counts as 0. */
export interface CantidadesModificadas<Tag = unknown> {
  Tag: Tag
  CantidadEnvasesModificado: number
  CantidadKilosModificado: number
}

export type Envase = Pick<Articulo, 'Id' | 'CantidadKilosPorEnvase'>

interface Maestros {
  cantidadesNormalizadasPorEnvaseYProducto: readonly CantidadPorEnvase[] | null
  articulosDeTipoEnvase: readonly Envase[] | null
}

/**
 * Goes from the specific to the general: the quantity for this pair, the container's own weight,
 * that of its stored article, and finally 1.
 */
export function ObtenerPesoPorEnvaseYProducto(envase: Envase, producto: { Id: number }, maestros: Maestros) {
  const normalizada = maestros.cantidadesNormalizadasPorEnvaseYProducto?.find(
    ({ Envase, Articulo }) => sameRecord(Envase, envase) && sameRecord(Articulo, producto),
  )
  if (normalizada) return normalizada.Cantidad
  const propio = envase.CantidadKilosPorEnvase
  // An own weight of 0 is returned as it is, and `envasesDe` then answers undefined.
  if (propio !== undefined && propio !== '') return propio
  return findRecord(maestros.articulosDeTipoEnvase, envase)?.CantidadKilosPorEnvase || 1
}

/**
 * `toFixed` gives text, hence the `Number`: 33.333… with 2 decimals becomes "33.33" and then
 * 33.33. With 6 decimals 2.9999999999999996 becomes 3, which truncation leaves whole.
 */
const redondear = (valor: number, decimales: number) => Number(valor.toFixed(decimales))

/** Undefined when the weight of a container is not known. */
export const kilosDe = (envases: number, kilosPorEnvase: number | null) =>
  kilosPorEnvase !== null && Number.isFinite(kilosPorEnvase)
    ? redondear(envases * kilosPorEnvase, 2)
    : undefined

/** Whole containers only. Rounded first, since 33.9 / 11.3 is 2.9999999999999996. */
export const envasesDe = (kilos: number, kilosPorEnvase: number | null) =>
  kilosPorEnvase && Number.isFinite(kilosPorEnvase)
    ? Math.trunc(redondear(kilos / kilosPorEnvase, 6))
    : undefined
