import type { CajaDeLinea } from '@tillora/common/production/cajasDeLinea'
import type { LineaProduccion } from '@tillora/common/traceability/linea'
import { computed, onScopeDispose, watch } from 'vue'
import { useErpCall, type ErpCall } from '@/composables/useErpCall'
import { useLoadedList, type LoadedRows } from '@/composables/useLoadedList'
import { callArticulosElaboradosXLineaProduccion } from '@/js/services/traceability/procedimientos/cajas'
import { entorno } from '@/js/stores/entorno'
import { useProductionStore } from '@/js/stores/production'
import { groupAsignadas, groupPendientes, hasTrabajadores, selectedCajas } from './cajaGroups'

export const currentUsuario = () => entorno()?.Usuario

const cajasIn = (rows: LoadedRows<CajaDeLinea>) => (typeof rows === 'string' ? [] : rows)

/**
 * The boxes of a line, with and without a pallet, and which of them are ticked. Those on pallets may be all that the
 * line has packed today: they come only while they are looked at.
 */
export function useLineaCajas(linea: LineaProduccion | null, showsAssigned: () => boolean) {
  const erp: ErpCall = useErpCall({ subject: linea && `linea:${linea.Id}`, reload })
  const store = useProductionStore()
  store.boxCountList = null // It outlives a restart.

  const listOf = (asignados: 0 | 1, isShown = () => true) =>
    useLoadedList<CajaDeLinea>(({ read }, options) => {
      if (!linea || !isShown()) return null
      const { Id } = linea
      return read(
        () => callArticulosElaboradosXLineaProduccion(Id, asignados, currentUsuario()?.Id ?? 0),
        options,
      )
    }, isShown)
  const { rows: noAssigned, loadAnew: loadNoAssigned } = listOf(0)
  const { rows: assigned, loadAnew: loadAssigned } = listOf(1, showsAssigned)
  const noAssignedList = computed(() => cajasIn(noAssigned.value))

  // An earlier list may lack the boxes just registered.
  function reload() {
    void loadNoAssigned()
    void loadAssigned()
  }

  const envases = computed(() => store.boxCountList?.[0] ?? [])
  const pales = computed(() => store.boxCountList?.[1] ?? [])
  watch(noAssignedList, cajas => (store.boxCountList = [groupPendientes(cajas), pales.value]))
  watch(assigned, rows => (store.boxCountList = [envases.value, groupAsignadas(cajasIn(rows))]))
  const filas = computed(() =>
    envases.value.flatMap(({ Productos }) => Productos.flatMap(({ items }) => items)),
  )

  onScopeDispose(() => {
    linea = null // A write that ends later loads nothing.
    store.boxCountList = null
  })

  return {
    erp,
    noAssignedList,
    envases: computed(() => (typeof noAssigned.value === 'string' ? noAssigned.value : envases.value)),
    pales: computed(() => (typeof assigned.value === 'string' ? assigned.value : pales.value)),
    pendingCount: computed(() => noAssignedList.value.filter(hasTrabajadores).length),
    selected: computed(() => selectedCajas(noAssignedList.value, filas.value)),
    reload,
  }
}
