/*
 * Converts between containers and kilos. `ObtenerPesoPorEnvaseYProducto` finds what one container
 * weighs; the two functions at the end multiply or divide by such a weight and give undefined when
 * it is unusable. A weight of 0 is valid for `kilosOf`, which gives 0 kilos, but not for
 * `envasesOf`, which would divide by it.
 */
import type { Articulo, CantidadPorEnvase } from '@tillora/common/traceability/articulo'
import { findRecord, sameRecord } from '@tillora/common/entidad'
import { roundTo } from '@/js/utils/number'

/** What the calculator reports. An emptied field counts as 0. */
export interface ChangedQuantities<Tag = unknown> {
  Tag: Tag
  CantidadEnvasesModificado: number
  CantidadKilosModificado: number
}

export type Envase = Pick<Articulo, 'Id' | 'CantidadKilosPorEnvase'>

interface MasterLists {
  cantidadesNormalizadasPorEnvaseYProducto: readonly CantidadPorEnvase[] | null
  articulosDeTipoEnvase: readonly Envase[] | null
}

export function ObtenerPesoPorEnvaseYProducto(
  envase: Envase,
  producto: { Id: number },
  masterLists: MasterLists,
) {
  // Container and product must both match; a null list is passed over.
  const standard = masterLists.cantidadesNormalizadasPorEnvaseYProducto?.find(
    ({ Envase, Articulo }) => sameRecord(Envase, envase) && sameRecord(Articulo, producto),
  )
  if (standard) return standard.Cantidad
  const own = envase.CantidadKilosPorEnvase
  // Tested explicitly because 0 is a valid answer here. The last step uses `||`, so there a
  // missing or zero weight becomes 1.
  if (own !== undefined && own !== '') return own
  return findRecord(masterLists.articulosDeTipoEnvase, envase)?.CantidadKilosPorEnvase || 1
}

/** Undefined when the weight of a container is not known. */
export const kilosOf = (envases: number, kilosPorEnvase: number | null) =>
  kilosPorEnvase !== null && Number.isFinite(kilosPorEnvase)
    ? roundTo(envases * kilosPorEnvase, 2)
    : undefined

/** Whole containers only. Rounded first, since 33.9 / 11.3 is 2.9999999999999996. */
export const envasesOf = (kilos: number, kilosPorEnvase: number | null) =>
  kilosPorEnvase && Number.isFinite(kilosPorEnvase)
    ? Math.trunc(roundTo(kilos / kilosPorEnvase, 6))
    : undefined
