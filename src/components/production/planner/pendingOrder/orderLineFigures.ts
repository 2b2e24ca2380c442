import type { RendimientoSegunHistorico } from '@tillora/common/production/estimacion'
import type { Planification } from '@tillora/common/production/planificador'
import { assignedLineOf } from '@/js/productionPlanner/views'
import { roundTo } from '@/js/utils/number'
import { clockText, NO_VALUE } from '../plannerFormatters'

/** How long `containers` take on the line of a history row, with its optimal crew. */
export function historyItem(row: RendimientoSegunHistorico, containers: number | null | undefined) {
  const optimalOperators = row.NroOperariosOptimos ?? 1
  const containersPerOperator = row.MediaEnvaseHoraOperario ?? 0
  // Multiplied first: 41 / 10 * 60 is a little less than 246.
  const minutes = Math.floor(((containers ?? 1) * 60) / (containersPerOperator * optimalOperators))
  return {
    productionLineName: row.LineaProduccion?.Nombre ?? '',
    optimalOperators,
    remainingTime: Number.isFinite(minutes)
      ? `${clockText(Math.floor(minutes / 60), minutes % 60)} h.`
      : NO_VALUE,
    containersPerOperator: roundTo(containersPerOperator),
  }
}

/** The pallets planned on each line, by rising line id. */
export function distributionByLine(planifications: Planification[]) {
  const entries = new Map<number, { Id: number; Nombre: string; pallets: number; total: number }>()
  for (const planification of planifications) {
    const line = assignedLineOf(planification)
    if (!line) continue
    const total = planification.CantidadPalesTotalesDeLaLineaPedido ?? 0
    const entry = entries.get(line.Id) ?? { Id: line.Id, Nombre: line.Nombre, pallets: 0, total }
    entries.set(line.Id, { ...entry, pallets: entry.pallets + planification.CantidadPalet })
  }
  return [...entries.values()].sort((a, b) => a.Id - b.Id)
}
