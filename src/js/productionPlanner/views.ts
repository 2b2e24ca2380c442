import type { LineaProduccionPlanificador, Planification } from '@tillora/common/production/planificador'

// The views share their records with the store: nothing changes a planification in place.

export interface PendingPlanificationsFilters {
  clientsIds: number[]
  productsIds: number[]
  references: string[]
}

export interface LinesPlanificationsFilters extends PendingPlanificationsFilters {
  productionLinesIds: number[]
}

const allows = <Value>(wanted: Value[], value: Value | null | undefined) =>
  !wanted.length || (!!value && wanted.includes(value))

const passes =
  ({ clientsIds, productsIds, references }: PendingPlanificationsFilters) =>
  ({ LineaPedidoVenta, Producto }: Planification) =>
    allows(clientsIds, LineaPedidoVenta?.PedidoVenta?.Cliente?.Id) &&
    allows(productsIds, Producto?.Id) &&
    allows(references, LineaPedidoVenta?.PedidoVenta?.Referencia)

/** The line that is to make it: that of its production order, or the one that a proposal names. */
export const assignedLineOf = (planification: Planification) =>
  planification.ParteProduccionPrevistoSalida?.LugarProduccion ?? undefined

export const planificationsOf = (line: LineaProduccionPlanificador) =>
  line.PuntosDePaletizado?.flatMap(point => point.Planificaciones ?? []) ?? []

/** Proposals stand last at their point, whatever their customer, product and reference. */
export function linesView(
  lines: LineaProduccionPlanificador[],
  warehouseId: number | undefined,
  filters: LinesPlanificationsFilters,
  proposals: Planification[],
): LineaProduccionPlanificador[] {
  if (!warehouseId) return []
  return lines
    .filter(line => line.Almacen?.Id === warehouseId && allows(filters.productionLinesIds, line.Id))
    .map(line => ({
      ...line,
      PuntosDePaletizado: line.PuntosDePaletizado?.map(point => {
        const planned = point.Planificaciones?.filter(passes(filters))
        const proposed = proposals
          .filter(one => assignedLineOf(one)?.Id === line.Id && one.PuntoPaletizado?.Id === point.Id)
          .map(one => ({ ...one, PropuestoParaPlanificacion: true }))
        return { ...point, Planificaciones: proposed.length ? [...(planned ?? []), ...proposed] : planned }
      }),
    }))
}

/** A divided part follows its origin and ignores the filters. What is proposed is left out. */
export function pendingView(
  pending: Planification[],
  divided: Planification[],
  filters: PendingPlanificationsFilters,
  proposals: Planification[],
) {
  if (!pending.length) return []
  const shown = pending.filter(passes(filters))
  for (const part of divided) {
    const origin = shown.findIndex(({ Id }) => Id === part.PlanificacionDivididaIdOrigen)
    shown.splice(origin < 0 ? shown.length : origin + 1, 0, part)
  }
  const proposedIds = new Set(proposals.map(({ Id }) => Id))
  return shown.filter(({ Id }) => !proposedIds.has(Id))
}
