import { sameRecord } from '@tillora/common/entidad'
import type { LineaProduccion, PuntoPaletizado } from '@tillora/common/traceability/linea'
import { computed, ref, shallowRef, watch } from 'vue'
import { boardAlertCriteria } from '@/components/common/productionLine/alertCriteria'
import { useRememberedLinea } from '@/components/common/productionLine/useRememberedLinea'
import { useErpCall, type ErpCall } from '@/composables/useErpCall'
import { usePolling } from '@/composables/usePolling'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { cardPutDown } from '@/js/common/heldCard'
import { usePage } from '@/js/common/pageStack'
import eventBus from '@/js/event-bus'
import { t } from '@/js/i18n'
import { callObtenerPedidosPendientesPlanificacionXLineaProduccion } from '@/js/services/traceability/gestionPedidos/pedidosDeLinea'
import { callObtenerPedidosPlanificadosPuntoDePaletizado } from '@/js/services/traceability/paletizado/pedidos'
import { callPalesTotalesYFabricados } from '@/js/services/traceability/procedimientos/planificacion'
import { useTraceabilityStore } from '@/js/stores/traceability'
import { afterNextPicture } from '@/js/utils/sleep'
import { filtered, NO_FILTER, renewedInPlace, withCounts } from './boardCards'
import { useCardList } from './useCardList'

export const REFRESH_MS = 30_000

export type Board = ReturnType<typeof useBoard>

/** The line, its chosen point and the two lists of order lines. `onRefresh` is for what else the page shows. */
export function useBoard(onRefresh: () => unknown) {
  const store = useTraceabilityStore()
  const { isActive } = usePage()
  const planned = useCardList(callObtenerPedidosPlanificadosPuntoDePaletizado)
  const pending = useCardList(callObtenerPedidosPendientesPlanificacionXLineaProduccion, renewedInPlace)
  const punto = shallowRef<PuntoPaletizado | null>(null)
  const filter = shallowRef(NO_FILTER)
  const { lineas, linea, chooseLinea, chooseRemembered } = useRememberedLinea({ onChosen: showLinea })
  const erp: ErpCall = useErpCall({
    subject: () => linea.value && [`linea:${linea.value.Id}`, 'planificacion:all'],
    reload: refreshFiltered,
  })

  const puntos = computed(() =>
    (linea.value?.PuntosDePaletizado ?? []).filter(
      ({ UsoEnIntegracion }) => UsoEnIntegracion || !linea.value?.DispositivoBaseDatos,
    ),
  )
  const shownPending = computed(() => filtered(pending.cards, filter.value))
  const isLoading = computed(() => [planned.state, pending.state].includes('loading'))

  function showLinea(chosen: LineaProduccion | null) {
    filter.value = NO_FILTER
    pending.clear()
    void pending.load(chosen?.Id)
    choosePunto(puntos.value[0] ?? null)
    if (chosen && !punto.value)
      BkNotification.Failure(t('production.manageProductionLines.info.noPalletizingPointsToastText'))
  }

  function choosePunto(chosen: PuntoPaletizado | null) {
    if (sameRecord(chosen, punto.value)) return
    punto.value = chosen
    planned.clear()
    void planned.load(chosen?.Id)
  }

  /** Gives whether what is still to be planned is known. */
  async function reloadLists() {
    await Promise.all([pending.load(linea.value?.Id), planned.load(punto.value?.Id)])
    return pending.state === 'loaded'
  }

  async function reloadAll(): Promise<boolean> {
    await cardPutDown()
    if (!linea.value) return false
    const [areListsLoaded] = await Promise.all([reloadLists(), onRefresh()])
    return areListsLoaded
  }

  function refresh() {
    filter.value = NO_FILTER
    return reloadAll()
  }

  /** After a move of the user's own, whose next card is the filter's next. */
  async function refreshFiltered() {
    const isLoaded = await reloadAll()
    if (!shownPending.value.length) filter.value = NO_FILTER
    return isLoaded
  }

  async function ActualizarCantidadesPales() {
    if (!linea.value || !punto.value) return
    const ids = [linea.value.Id, punto.value.Id] as const
    const [atPunto, waiting] = [planned.cards, pending.cards]
    const rows = await erp.read(() => callPalesTotalesYFabricados(...ids), {
      background: true,
      stillWanted: () => planned.cards === atPunto && pending.cards === waiting,
    })
    if (!rows) return
    // What a part has in all says nothing of what is still to be planned.
    planned.cards = withCounts(atPunto, waiting, rows)
  }

  function setAlertCriteria() {
    store.criteriosDeBusquedaParaAlertasNotificacionDelUsuario = boardAlertCriteria([
      ...planned.cards,
      ...pending.cards,
    ])
  }

  usePolling(async () => {
    // An order taken back from its point would look finished if it did not show as pending again.
    await Promise.all([planned.renew(punto.value?.Id), pending.renew(linea.value?.Id)])
    if (isActive.value) setAlertCriteria()
    await ActualizarCantidadesPales()
  }, REFRESH_MS)

  // Not only once the page is shown, which would build it twice: first without a line.
  chooseRemembered()

  /** What the first cards can do without waits until they are on the screen. */
  const hasShownCards = ref(false)
  watch(
    [isLoading, linea],
    async () => {
      if (isLoading.value) return
      await afterNextPicture()
      hasShownCards.value = true
      if (isLoading.value || !isActive.value) return
      setAlertCriteria()
      eventBus.emit('PCVisorDeAlertasYNotificaciones_actualizarNumeroAlertas')
    },
    { immediate: true },
  )

  return {
    erp,
    lineas,
    linea,
    puntos,
    punto,
    planned,
    pending,
    filter,
    hasShownCards,
    shownPending,
    isBusy: computed(() => isLoading.value || erp.busy.value),
    chooseLinea,
    choosePunto,
    reloadLists,
    refresh,
    refreshFiltered,
  }
}
