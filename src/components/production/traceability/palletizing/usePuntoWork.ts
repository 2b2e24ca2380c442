import type { LineaProduccion, PuntoPaletizado } from '@tillora/common/traceability/linea'
import { computed, ref, shallowRef, type Ref } from 'vue'
import type { ErpCall, ErpSteps } from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { cardPutDown } from '@/js/common/heldCard'
import { t } from '@/js/i18n'
import { readWork } from './readWork'
import { envasadoOf, keyOf, isInProgress, type PaleEnCurso, type Pedido, type Work } from './work'

const WITHOUT_PEDIDO = 'sin pedido'

/** The orders and the pallet in progress of the chosen point, and which of their cards is selected. */
export function usePuntoWork(
  erp: ErpCall,
  linea: Ref<LineaProduccion | null>,
  punto: Ref<PuntoPaletizado | null>,
) {
  /** Undefined while it is not known. */
  const work = shallowRef<Work>()
  /** What is on show may be out of date, so nothing is done with it. */
  const isLoading = ref(false)
  const selection = ref<string>()
  let turn = 0
  let loading: Promise<unknown> = Promise.resolve()

  /** Whether it brought news. In the `background` a failure, or anything the user has begun since, keeps what is on show. */
  async function update(background: boolean) {
    const mine = ++turn
    const isCurrent = () => mine === turn && !(background && erp.busy.value)
    isLoading.value = !background && !!punto.value
    const found = punto.value
      ? await readWork(erp, punto.value.Id, { preloader: false, background, stillWanted: isCurrent })
      : undefined
    await cardPutDown()
    if (!isCurrent()) return false
    const selected = paleSeleccionado.value
    if (found || !background) work.value = found
    // The next pallet may have taken its place, and is to be tapped anew.
    const isSame = found ? found.entry?.Id_NumeroSerie === selected?.entry?.Id_NumeroSerie : background
    if (selected && !isSame) selection.value = undefined
    isLoading.value = false
    return !!found
  }

  const pedidos = computed(() => work.value?.pedidos ?? [])
  const pedidoEnCurso = computed(() => pedidos.value.find(isInProgress) ?? null)
  const pedidoSeleccionado = computed(() => pedidos.value.find(other => keyOf(other) === selection.value))

  function paleOf(pedido: Pedido | null): PaleEnCurso | undefined {
    const what = pedido
      ? { envasado: envasadoOf(pedido), reopened: pedido.PaleReabierto }
      : work.value?.withoutPedido
    if (what && linea.value && punto.value)
      return { entry: work.value?.entry, linea: linea.value, punto: punto.value, pedido, ...what }
  }

  const paleEnCurso = computed(() => paleOf(pedidoEnCurso.value))
  /** The selected card, when it is that of a pallet in progress. */
  const paleSeleccionado = computed(() => {
    const pedido = pedidoSeleccionado.value
    if (pedido) return isInProgress(pedido) ? paleOf(pedido) : undefined
    return selection.value === WITHOUT_PEDIDO ? paleOf(null) : undefined
  })

  /** Null for the pallet without order. */
  function select(pedido: Pedido | null) {
    if (punto.value?.UsoEnIntegracion)
      BkNotification.Failure(t('production.palletizing.info.palletizingPointInIntegrationProcess'))
    else selection.value = pedido ? keyOf(pedido) : WITHOUT_PEDIDO
  }

  return {
    work,
    isLoading,
    pedidos,
    pedidoEnCurso,
    pedidoSeleccionado,
    paleEnCurso,
    paleSeleccionado,
    select,
    deselect: () => void (selection.value = undefined),
    load: () => (loading = update(false)) as Promise<boolean>,
    async refresh() {
      await loading
      return update(true)
    },
    /** Waits under the preloader for a load that is under way. */
    waitForLoad: async (steps: ErpSteps) => void (isLoading.value && (await steps.read(() => loading))),
    reorder(updated: Pedido[]) {
      if (!isLoading.value) turn++ // A refresh that is under way would undo it.
      if (work.value) work.value = { ...work.value, pedidos: updated }
    },
  }
}
