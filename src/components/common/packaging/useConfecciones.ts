/*
 * Holds the state of a view in which one confection of a customer is picked. `start` and
 * `chooseCliente` set the customer and load the list; `confectionsFiltered` derives the groups to
 * show from that list, the filters and the switch for generic ones. A change in any of these also
 * clears `ticked`, so a choice lasts only as long as the groups it was made in.
 */
import type { Articulo } from '@tillora/common/traceability/articulo'
import type { Confeccion } from '@tillora/common/traceability/envasado'
import type { ClienteDePedido } from '@tillora/common/traceability/pedido'
import { computed, ref, shallowReactive, shallowRef, watch } from 'vue'
import { toastConnectionFailed, useErpCall } from '@/composables/useErpCall'
import { t } from '@/js/i18n'
import { callConfeccionesXClientes } from '@/js/services/traceability/procedimientos/maestros'

export const FILTERS = ['Familia', 'Articulo', 'Envase', 'Pale'] as const
export type Filter = (typeof FILTERS)[number]

const noFilters = (): Record<Filter, Articulo | null> => ({
  Familia: null,
  Articulo: null,
  Envase: null,
  Pale: null,
})

/** A customer's confections and the generic ones, narrowed and grouped, and the one that is ticked. */
export function useConfecciones() {
  const erp = useErpCall()
  const cliente = shallowRef<ClienteDePedido | null>(null)
  /** Undefined until the customer's have come. */
  const confectionsForClient = shallowRef<Confeccion[]>()
  const filters = shallowReactive(noFilters())
  const showGenerica = ref(false)
  const ticked = shallowRef<Confeccion | null>(null)

  function passesFilters({ Producto, Envase, Palet }: Confeccion) {
    // Maps the filters to the confection's own field names; the family is that of its product.
    const parts = { Familia: Producto?.Familia, Articulo: Producto, Envase, Pale: Palet }
    // An empty filter passes everything. A set one rejects a confection that lacks the part, since
    // its missing `Id` equals none.
    return FILTERS.every(field => !filters[field] || filters[field].Id === parts[field]?.Id)
  }

  const confectionsFiltered = computed(() => {
    const passing = confectionsForClient.value?.filter(passesFilters) ?? []
    const generic = showGenerica.value ? passing.filter(({ Generica }) => Generica) : []
    const own = passing.filter(({ Generica }) => !Generica)
    // The customer's name is taken from the first of its confections. A group without items is
    // left out, heading and all.
    return [
      { Id: 'generic', Estado: 'Confección Generérica', items: generic },
      { Id: 'own', Estado: own[0]?.Cliente?.Nombre ?? '', items: own },
    ].filter(({ items }) => items.length)
  })
  // Each computation makes a new array, so the tick goes even when the ticked confection is still
  // in it.
  watch(confectionsFiltered, () => (ticked.value = null))

  async function load() {
    // Emptied before the read, so that the former customer's list does not stand under the new
    // name. After a failed read it stays undefined.
    confectionsForClient.value = undefined
    // Without a customer the id sent is 0.
    const loaded = await erp.read(() => callConfeccionesXClientes(cliente.value?.Id ?? 0), {
      latest: 'loaded',
      preloader: t('production.palletizing.assemblies.get.preloaderText'),
      tellFailure: toastConnectionFailed,
    })
    if (loaded) confectionsForClient.value = loaded
  }

  function start(initial: ClienteDePedido | null) {
    cliente.value = initial
    // Without a customer the generic ones are shown from the start.
    showGenerica.value = !initial
    // Written into the same reactive object, which the caller already holds.
    Object.assign(filters, noFilters())
    return load()
  }

  // A chosen customer keeps the filters and the switch as they are; clearing the customer resets
  // both through `start`.
  function chooseCliente(chosen: ClienteDePedido | null) {
    if (!chosen) return start(null)
    cliente.value = chosen
    return load()
  }

  return {
    cliente,
    filters,
    showGenerica,
    ticked,
    confectionsForClient,
    confectionsFiltered,
    start,
    chooseCliente,
  }
}
