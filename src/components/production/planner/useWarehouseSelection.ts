import { findRecord } from '@tillora/common/entidad'
import type { Almacen } from '@tillora/common/entorno'
import { onMounted, ref, shallowRef } from 'vue'
import { useErpCall } from '@/composables/useErpCall'
import { callFetchWarehousesForEnterpriseGroupsAndLocations } from '@/js/services/masterData/lookups'
import { entorno } from '@/js/stores/entorno'
import { useProductionPlannerStore } from '@/js/stores/productionPlanner'

/** Every visit starts in the warehouse of the work environment. */
export function useWarehouseSelection() {
  const store = useProductionPlannerStore()
  const { read } = useErpCall()
  const warehousesList = shallowRef<Almacen[]>([])
  const hasFailed = ref(false)

  // Proposals that wait keep theirs, or they could be confirmed without being seen.
  if (!store.hasProposals) store.selectedWarehouse = null

  async function loadWarehouses() {
    const { GrupoEmpresarial, Almacen } = entorno() ?? {}
    if (!GrupoEmpresarial?.Id) return
    hasFailed.value = false
    const warehouses = await read(
      () => callFetchWarehousesForEnterpriseGroupsAndLocations({ enterpriseGroupIds: [GrupoEmpresarial.Id] }),
      { background: true },
    )
    hasFailed.value = !warehouses
    if (!warehouses) return
    warehousesList.value = warehouses
    store.selectedWarehouse ??= findRecord(warehouses, Almacen)
  }
  onMounted(loadWarehouses)

  return { warehousesList, hasFailed, loadWarehouses }
}
