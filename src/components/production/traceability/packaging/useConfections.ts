/*
 * Loads the confections of a customer, or those for customer 0 when there is none, and derives
 * from them the groups that a list can show. A choice of customer starts a load; the filters and
 * the switch for generic ones then work on what was loaded, without another request. The ticked
 * confection lasts until the groups are derived again.
 */
import type { Articulo } from '@tillora/common/traceability/articulo'
import type { Confeccion } from '@tillora/common/traceability/envasado'
import type { ClienteDePedido } from '@tillora/common/traceability/pedido'
import { computed, ref, shallowReactive, shallowRef, watch } from 'vue'
import { toastConnectionFailed, useErpCall } from '@/composables/useErpCall'
import { t } from '@/js/i18n'
import { callConfeccionesXClientes } from '@/js/services/traceability/procedimientos/maestros'

export const FILTROS = ['Familia', 'Articulo', 'Envase', 'Pale'] as const
export type Filtro = (typeof FILTROS)[number]

const sinFiltros = (): Record<Filtro, Articulo | null> => ({
  Familia: null,
  Articulo: null,
  Envase: null,
  Pale: null,
})

/** A customer's confections and the generic ones, narrowed and grouped, and the one that is ticked. */
export function useConfections() {
  const erp = useErpCall()
  const cliente = shallowRef<ClienteDePedido | null>(null)
  /** Undefined until the customer's have come. */
  const confectionsForClient = shallowRef<Confeccion[]>()
  const filtros = shallowReactive(sinFiltros())
  const showGenerica = ref(false)
  const marcada = shallowRef<Confeccion | null>(null)

  // An empty filter lets everything through. A set one compares Ids, so a confection that lacks
  // the part fails it: with Envase 20 chosen, one without Envase gives undefined and drops out.
  function pasaLosFiltros({ Producto, Envase, Palet }: Confeccion) {
    const partes = { Familia: Producto?.Familia, Articulo: Producto, Envase, Pale: Palet }
    return FILTROS.every(campo => !filtros[campo] || filtros[campo].Id === partes[campo]?.Id)
  }

  const confectionsFiltered = computed(() => {
    const pasan = confectionsForClient.value?.filter(pasaLosFiltros) ?? []
    const genericas = showGenerica.value ? pasan.filter(({ Generica }) => Generica) : []
    const propias = pasan.filter(({ Generica }) => !Generica)
    return [
      { Id: 'genericas', Estado: 'Confección Generérica', items: genericas },
      { Id: 'propias', Estado: propias[0]?.Cliente?.Nombre ?? '', items: propias },
    ].filter(({ items }) => items.length)
  })
  // The computed builds a new array each time, so a new derivation clears the tick even if the
  // ticked confection would still be listed.
  watch(confectionsFiltered, () => (marcada.value = null))

  async function cargar() {
    // Emptied before the request, so that the former customer's confections are not shown under
    // the new one, nor after a failed load.
    confectionsForClient.value = undefined
    const confecciones = await erp.read(() => callConfeccionesXClientes(cliente.value?.Id ?? 0), {
      latest: 'confecciones',
      preloader: t('production.palletizing.assemblies.get.preloaderText'),
      tellFailure: toastConnectionFailed,
    })
    if (confecciones) confectionsForClient.value = confecciones
  }

  function empezar(inicial: ClienteDePedido | null) {
    cliente.value = inicial
    // Without a customer the generic ones are switched on, as they would otherwise be filtered
    // out.
    showGenerica.value = !inicial
    Object.assign(filtros, sinFiltros())
    return cargar()
  }

  // Another customer keeps the filters and the switch; clearing the customer goes through
  // `empezar`, which resets both.
  function elegirCliente(elegido: ClienteDePedido | null) {
    if (!elegido) return empezar(null)
    cliente.value = elegido
    return cargar()
  }

  return {
    cliente,
    filtros,
    showGenerica,
    marcada,
    confectionsForClient,
    confectionsFiltered,
    empezar,
    elegirCliente,
  }
}
