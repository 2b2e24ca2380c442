import { findRecord } from '@tillora/common/entidad'
import { onMounted } from 'vue'
import { useLoadedList } from '@/composables/useLoadedList'
import { callFetchWarehousesForEnterpriseGroupsAndLocations } from '@/js/services/masterData/lookups'
import { entorno } from '@/js/stores/entorno'
import { useProductionPlannerStore } from '@/js/stores/productionPlanner'

/** Every visit starts in the warehouse of the work environment. */
export function useWarehouseSelection() {
  const store = useProductionPlannerStore()

  // Proposals that wait keep theirs, or they could be confirmed without being seen.
  if (!store.hasProposals) store.selectedWarehouse = null

  const { rows: warehouses, reload: loadWarehouses } = useLoadedList(async ({ read }, options) => {
    const { GrupoEmpresarial, Almacen } = entorno() ?? {}
    if (!GrupoEmpresarial?.Id) return null
    const group = { enterpriseGroupIds: [GrupoEmpresarial.Id] }
    const loaded = await read(() => callFetchWarehousesForEnterpriseGroupsAndLocations(group), options)
    if (loaded) store.selectedWarehouse ??= findRecord(loaded, Almacen)
    return loaded
  })
  onMounted(loadWarehouses)

  return { warehouses, loadWarehouses }
}
