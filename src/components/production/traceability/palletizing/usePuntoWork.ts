import { cargaDe, cargaLegibleDe, hasCodigo } from '@tillora/common/respuesta'
import { envasadoDePedido } from '@tillora/common/traceability/envasadoDePedido'
import type { LineaProduccion, PuntoPaletizado } from '@tillora/common/traceability/linea'
import { computed, ref, shallowRef, type Ref } from 'vue'
import {
  toastConnectionFailed,
  toastRefusal,
  type ErpCall,
  type ErpSteps,
  type ReadOptions,
} from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { cardPutDown } from '@/js/common/heldCard'
import { t } from '@/js/i18n'
import { callObtenerPaleActivoSinPedidoPlanificado } from '@/js/services/traceability/paletizado/paleEnCurso'
import { callObtenerUltimosPalesConfeccionadosYEnConfeccion } from '@/js/services/traceability/paletizado/pales'
import { callObtenerPedidosPlanificadosPuntoDePaletizado } from '@/js/services/traceability/paletizado/pedidos'
import { keyOf, isInProgress, workOf, type PaleEnCurso, type Pedido, type Work } from './work'

const NO_PEDIDOS = 214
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

  async function read(
    idPunto: number,
    background: boolean,
    stillWanted: () => boolean,
  ): Promise<Work | undefined> {
    const options = { preloader: false as const, background, stillWanted }
    // Before the orders: when another tablet goes on to the next one in between, a finish finds another pallet and stops.
    const pales = await erp.readReply(
      () => callObtenerUltimosPalesConfeccionadosYEnConfeccion(idPunto, 0),
      options,
    )
    const cards = pales && (await readCards(idPunto, options))
    return cards && { ...cards, entry: cargaLegibleDe(pales)?.PalesEnCurso?.[0] }
  }

  async function readCards(idPunto: number, options: ReadOptions) {
    const { background } = options
    const list = await erp.read(async () => {
      const reply = await callObtenerPedidosPlanificadosPuntoDePaletizado(idPunto)
      if (!reply.Valor && !hasCodigo(reply, NO_PEDIDOS)) return { refusal: reply }
      const pedidos = (reply.Valor && cargaDe(reply)) || []
      // Looked into here, where a reply that is no list of orders counts as a failed call.
      return { pedidos, hasOneInProgress: pedidos.filter(isInProgress).length > 0 }
    }, options)
    if (list?.refusal && !background) toastRefusal(list.refusal)
    if (!list?.pedidos) return
    const { pedidos, hasOneInProgress } = list
    if (hasOneInProgress) return workOf(pedidos, null)

    const whole = await erp.read(
      async () => {
        const reply = await callObtenerPaleActivoSinPedidoPlanificado(idPunto)
        return workOf(pedidos, reply.Valor ? cargaDe(reply) : null)
      },
      { ...options, tellFailure: toastConnectionFailed },
    )
    // Unanswered, it leaves the orders to work with, but no ground for saying that the point is empty.
    return whole ?? (!background && pedidos.length ? workOf(pedidos, null) : undefined)
  }

  /** Whether it brought news. In the `background` a failure, or anything the user has begun since, keeps what is on show. */
  async function update(background: boolean) {
    const mine = ++turn
    const isCurrent = () => mine === turn && !(background && erp.busy.value)
    isLoading.value = !background && !!punto.value
    const found = punto.value ? await read(punto.value.Id, background, isCurrent) : undefined
    await cardPutDown()
    if (!isCurrent()) return false
    if (found || !background) work.value = found
    isLoading.value = false
    return !!found
  }

  const pedidos = computed(() => work.value?.pedidos ?? [])
  const pedidoEnCurso = computed(() => pedidos.value.find(isInProgress) ?? null)
  const pedidoSeleccionado = computed(() => pedidos.value.find(other => keyOf(other) === selection.value))

  function paleOf(pedido: Pedido | null): PaleEnCurso | undefined {
    const what = pedido
      ? {
          envasado: pedido.TipoEnvasadoElementoProduccion ?? envasadoDePedido(pedido),
          reopened: pedido.PaleReabierto,
        }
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
