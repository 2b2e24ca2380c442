import { findRecord } from '@tillora/common/entidad'
import type { LineaProduccion, PuntoVolcado } from '@tillora/common/traceability/linea'
import { t } from '@/js/i18n'

export const puntoVolcadoKind = () => ({
  title: t('searchEntity.dumpPoint.placeholder.dumpPoint'),
  searching: t('searchEntity.dumpPoint.searchText'),
  cancelled: t('searchEntity.dumpPoint.searchCancellationText'),
  notFound: t('searchEntity.dumpPoint.searchNotFoundText'),
})

/** A line's only point is chosen with it; a point of another line is dropped. */
export function puntoAfterChoosing(linea: LineaProduccion | null, held: PuntoVolcado | null) {
  const puntos = linea?.PuntosDeVolcado ?? []
  return puntos.length === 1 ? puntos[0]! : findRecord(puntos, held)
}

/**
 * The stored defaults outlive a sign-out, so they count only as far as this user's lines hold them.
 * `lineas` is null while those are not loaded.
 */
export function allowedDefaults(
  lineas: LineaProduccion[] | null,
  linea: LineaProduccion | null,
  punto: PuntoVolcado | null,
) {
  if (!lineas) return { linea, punto }
  const own = findRecord(lineas, linea)
  const puntos = (linea ? [own] : lineas).flatMap(linea => linea?.PuntosDeVolcado ?? [])
  return { linea: own, punto: findRecord(puntos, punto) }
}
