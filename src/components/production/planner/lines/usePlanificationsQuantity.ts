/*
 * Fetches the counts for all lines of the store in one request and writes them into the store by
 * line id. It runs at the polling interval and whenever a caller asks for it.
 */
import { useErpCall } from '@/composables/useErpCall'
import { usePolling } from '@/composables/usePolling'
import { callFetchPlanificationsQuantityPerProductionLine } from '@/js/services/production/planner/planifications'
import { entorno } from '@/js/stores/entorno'
import { useProductionPlannerStore } from '@/js/stores/productionPlanner'

/**
 * In seconds; multiplied by 1000 below, which gives 60000 milliseconds.
 */
const UPDATE_PLANIFICATIONS_NUM_INTERVAL = 60

/** The counts of planned orders and of workers of all lines, opened or not. */
export function usePlanificationsQuantity() {
  const store = useProductionPlannerStore()
  const { read } = useErpCall()

  async function updatePlanificationsQuantity() {
    // Taken from the unfiltered lines, so those hidden by a filter are counted too.
    const lines = {
      productionLinesIds: store.unfilteredLinesPlanifications.map(({ Id }) => Id),
      enterpriseGroupId: entorno()?.GrupoEmpresarial?.Id ?? 0,
    }
    const rows = await read(() => callFetchPlanificationsQuantityPerProductionLine(lines), {
      background: true,
      latest: 'counters',
    })
    // Without an answer the loop has no rows, and the store keeps its last counts.
    for (const { LineaProduccion: line, ...counts } of rows ?? []) {
      if (!line?.Id) continue
      // A missing count becomes 0, while a line that has no row in the answer keeps its former
      // numbers.
      store.productionLinesPlanificationsNum[line.Id] = counts.CantidadPlanificados ?? 0
      store.productionLinesActiveWorkersNum[line.Id] = counts.CantidadTrabajadores ?? 0
      store.productionLinesOptimalWorkersNum[line.Id] = counts.CantidadTrabajadoresOptimos ?? 0
    }
  }

  usePolling(updatePlanificationsQuantity, UPDATE_PLANIFICATIONS_NUM_INTERVAL * 1000)
  return { updatePlanificationsQuantity }
}
