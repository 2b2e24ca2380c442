import type { CajaDeLinea } from '@tillora/common/production/cajasDeLinea'
import type { LineaProduccion } from '@tillora/common/traceability/linea'
import { computed, onScopeDispose, ref, shallowRef } from 'vue'
import { useErpCall, type ErpCall } from '@/composables/useErpCall'
import { callArticulosElaboradosXLineaProduccion } from '@/js/services/traceability/procedimientos/cajas'
import { entorno } from '@/js/stores/entorno'
import { useProductionStore } from '@/js/stores/production'
import { groupAsignadas, groupPendientes, hasTrabajadores, selectedCajas } from './cajaGroups'

export const currentUsuario = () => entorno()?.Usuario

/** The boxes of a line, with and without a pallet, and which of them are ticked. */
export function useLineaCajas(linea: LineaProduccion | null) {
  const erp: ErpCall = useErpCall({ subject: linea && `linea:${linea.Id}`, reload })
  const store = useProductionStore()
  /** Null while it is not known: an earlier list may lack the boxes just registered. */
  const noAssignedList = shallowRef<CajaDeLinea[] | null>(null)
  const assignedList = shallowRef<CajaDeLinea[] | null>(null)
  const isLoading = ref(false)
  let newestLoad: symbol | undefined

  async function reload() {
    if (!linea) return
    const { Id } = linea
    const load = (newestLoad = Symbol())
    const stillWanted = () => load === newestLoad
    store.boxCountList = null
    isLoading.value = true
    for (const [asignados, list] of [
      [0, noAssignedList],
      [1, assignedList],
    ] as const) {
      const call = () => callArticulosElaboradosXLineaProduccion(Id, asignados, currentUsuario()?.Id ?? 0)
      const cajas = await erp.read(call, {
        preloader: false,
        tellFailure() {}, // The list says so.
        stillWanted,
      })
      if (!stillWanted()) return
      list.value = cajas ?? null
    }
    store.boxCountList = [
      groupPendientes(noAssignedList.value ?? []),
      groupAsignadas(assignedList.value ?? []),
    ]
    isLoading.value = false
  }

  const envases = computed(() => store.boxCountList?.[0] ?? [])
  const filas = computed(() =>
    envases.value.flatMap(({ Productos }) => Productos.flatMap(({ items }) => items)),
  )

  onScopeDispose(() => {
    linea = null // A write that ends later loads nothing.
    newestLoad = undefined
    store.boxCountList = null
  })
  void reload()

  return {
    erp,
    noAssignedList,
    assignedList,
    isLoading,
    envases,
    pales: computed(() => store.boxCountList?.[1] ?? []),
    pendingCount: computed(() =>
      isLoading.value ? 0 : (noAssignedList.value?.filter(hasTrabajadores).length ?? 0),
    ),
    selected: computed(() => selectedCajas(noAssignedList.value ?? [], filas.value)),
    reload,
  }
}
