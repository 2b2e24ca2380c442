/*
 * Narrows a list of dumps by one typed condition, folds the dumps and recoveries of a lote into
 * what is left, and tells whether a lote is still open. The functions keep no state and leave the
 * entries they are given unchanged.
 */
import type { ColaVolcado, LoteVolcado } from '@tillora/common/traceability/volcado'
import { containsTyped } from '@/components/common/search/searchRecords'
import { BkDateTimeSupport } from '@/js/common/BKConversionSupport'
import { FormatearXDecimales } from '@/js/common/BkNumerationSupport'

export interface FiltroVolcados {
  CampoFiltrante: 'FamiliaArticulo' | 'IdentificadorUnicoCodigoDeBarras' | 'NumeroSerie'
  Filtro: string
}

export function AplicarFiltrado(volcados: ColaVolcado[], [condition]: FiltroVolcados[]) {
  // Just the first condition counts. With an empty array the given list itself comes back, not a
  // copy.
  if (!condition) return volcados
  const { CampoFiltrante, Filtro } = condition
  // The three comparisons are worked out for each entry and CampoFiltrante picks one. An entry
  // without a family gives null and drops out, even for an empty filter. A batch code loses one
  // leading slash: /12 finds 12, //12 finds /12.
  return volcados.filter(
    ({ FamiliaArticulo: familia, IdentificadorPartida, NumeroSerie }) =>
      ({
        FamiliaArticulo: familia && containsTyped(familia.Nombre, Filtro),
        IdentificadorUnicoCodigoDeBarras: IdentificadorPartida === Filtro.replace(/^\//, ''),
        NumeroSerie: NumeroSerie === Filtro,
      })[CampoFiltrante],
  )
}

/** Within a lote a recovery bears the time of its dump. What is shown is what is left of both. */
export const AgruparVolcadosYRecuperados = (entries: ColaVolcado[]) =>
  entries.flatMap(entry => {
    const group = entries.filter(({ FechaInicio }) => FechaInicio === entry.FechaInicio)
    // Rounded, or kilos that cancel out would leave a trace.
    const sum = (field: 'Cantidad' | 'CantidadEnvases') =>
      FormatearXDecimales(
        group.reduce((total, member) => total + member[field], 0),
        6,
      )
    const Cantidad = sum('Cantidad')
    // An entry stays if its own kilos have the sign of the rounded sum. With 100 and -30 the sum
    // is 70: the dump stays with 70, the recovery gives a negative product and goes. A sum of 0
    // drops the whole group.
    return entry.Cantidad * Cantidad > 0
      ? { ...entry, Cantidad, CantidadEnvases: sum('CantidadEnvases') }
      : []
  })

export const isOpenLote = ({ FechaFin }: LoteVolcado) => BkDateTimeSupport.IsNull(FechaFin)
