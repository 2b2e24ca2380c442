import type { PuntoPaletizado } from '@tillora/common/traceability/linea'
import type { ElementoPaleEnProduccion } from '@tillora/common/traceability/paletizado'
import { computed, ref, shallowRef, watch } from 'vue'
import { useGroupedOperations } from '@/components/common/customOperations/useGroupedOperations'
import { useErpCall, type ErpCall, type ErpSteps } from '@/composables/useErpCall'
import { usePolling } from '@/composables/usePolling'
import { ObtenerCadenaIds } from '@/js/common/BKCommonSupport'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import eventBus from '@/js/event-bus'
import { t } from '@/js/i18n'
import { FetchActivePalletsXPalletizingPoint } from '@/js/services/traceability/procedimientos/paletizado'
import { useTraceabilityStore } from '@/js/stores/traceability'
import { alertCriteria } from '@/components/common/productionLine/alertCriteria'
import { useLineaAndPunto } from './points/useLineaAndPunto'
import { puntoSubject } from './puntoSubject'
import { useCajaCounts } from './useCajaCounts'
import { usePuntoWork } from './usePuntoWork'

const REFRESH_MS = 30_000

/** The batches and the latest pallets, which load by themselves. */
export interface Panels {
  clear: () => unknown
  reload: () => Promise<unknown>
  refresh: () => unknown
}

export type Station = ReturnType<typeof useStation>

/** All that the palletizing home shows of the chosen point, and when it is loaded. */
export function useStation(panels: () => Panels | null) {
  const store = useTraceabilityStore()
  const erp: ErpCall = useErpCall({
    subject: () => punto.value && puntoSubject(punto.value),
    reload: loadAgain,
  })
  const place = useLineaAndPunto({ onPunto: switchPunto, onBack: loadAgain })
  const { linea, punto, puntos } = place
  const panelsLoading = shallowRef<Promise<unknown>>()
  const { load, refresh, waitForLoad, ...state } = usePuntoWork(erp, linea, punto)
  const counts = useCajaCounts(erp, punto)
  const pedidoOperations = useGroupedOperations('frmPaletizado', 'PCTarjetaPlanificacion')
  /** Of all the points. Undefined until the ERP has told. */
  const activePales = shallowRef<ElementoPaleEnProduccion[]>()
  const isSavingOrder = ref(false)

  async function loadActivePales() {
    if (!puntos.value.length) return
    const found = await erp.read(() => FetchActivePalletsXPalletizingPoint(ObtenerCadenaIds(puntos.value)), {
      background: true,
      latest: 'activePales',
    })
    if (Array.isArray(found)) activePales.value = found
  }

  async function loadDetails(loading: Promise<boolean>) {
    void loadActivePales()
    void counts.countOnPale()
    if (!(await loading)) return
    const pedidos = state.pedidos.value
    void counts.countPacked(pedidos)
    if (pedidos.length) void pedidoOperations.load(pedidos.map(pedido => pedido.IdLineaPedidoVenta))
  }

  /** Leaves the selection, the scroll position and the open forms as they are, and tells no failure. */
  function refreshSilently() {
    panels()?.refresh()
    return loadDetails(refresh())
  }
  usePolling(refreshSilently, REFRESH_MS)
  // Whoever plans an order and comes here to start it may be faster than the ERP.
  useErpCall({ subject: 'planificacion:all', reload: refreshSilently })

  async function reloadPanels() {
    const loading = (panelsLoading.value = panels()?.reload())
    await loading
    if (panelsLoading.value === loading) panelsLoading.value = undefined
  }

  /** An order stays selected, and so does its pallet in progress, unless nothing tells it from the next one. */
  function loadAgain() {
    const pale = state.paleSeleccionado.value
    if (pale && !(pale.pedido && pale.entry)) state.deselect()
    void reloadPanels()
    return loadDetails(load())
  }

  function reload() {
    state.deselect()
    return loadAgain()
  }

  function switchPunto() {
    state.work.value = undefined
    counts.forgetPale()
    panels()?.clear()
    return reload()
  }

  watch(linea, () => (activePales.value = undefined))
  watch(state.paleEnCurso, pale => {
    if (!pale && !state.isLoading.value) counts.forgetPale()
  })
  /** The panel of the latest pallets may be the first to tell of one that another tablet has begun or finished. */
  watch(
    () => store.paleEnCurso?.Id_NumeroSerie,
    id => {
      const isNews = id !== state.paleEnCurso.value?.entry?.Id_NumeroSerie
      if (isNews && !state.isLoading.value) void loadDetails(refresh())
    },
  )

  watch([state.pedidos, state.isLoading], ([pedidos, isLoading]) => {
    store.criteriosDeBusquedaParaAlertasNotificacionDelUsuario =
      punto.value && !isLoading ? alertCriteria(punto.value.Codigo, pedidos) : []
  })

  /** Meanwhile neither line nor point can be changed. */
  const isWriting = computed(() => erp.busy.value || isSavingOrder.value)
  /** Nor, while the point is loading, the line. Another point need not wait: late replies are dropped. */
  const isBusy = computed(() => isWriting.value || state.isLoading.value || !!panelsLoading.value)
  watch(
    isBusy,
    isStillBusy => {
      if (!isStillBusy) eventBus.emit('PCVisorDeAlertasYNotificaciones_actualizarNumeroAlertas')
    },
    { flush: 'post' },
  )

  /** Nothing starts while the state of the point is unknown. */
  const onceLoaded =
    <Result>(action: (erp: ErpSteps) => Result) =>
    async (steps: ErpSteps): Promise<Awaited<Result> | undefined> => {
      const idPunto = punto.value?.Id
      await waitForLoad(steps)
      if (punto.value?.Id !== idPunto) return // Who has stopped waiting may have gone on to another.
      if (state.work.value) return await action(steps)
      BkNotification.Failure(
        punto.value
          ? t('production.palletizing.empty.notLoaded')
          : t('production.palletizing.info.needToSelectLineAndPalletizingPoint'),
      )
    }

  return {
    ...place,
    ...state,
    choosePunto: (chosen: PuntoPaletizado) => void (isWriting.value || place.choosePunto(chosen)),
    counts,
    pedidoOperations,
    activePales,
    isWriting,
    isBusy,
    reload,
    reloadPanels,
    /** After a change that leaves the same pallet in progress, and selected. */
    reloadWork: () => loadDetails(load()),
    isSavingOrder,
    erp,
    /** The one lock of all that is done to the point's pallets and orders. `what` is null for what only opens a form. */
    operate: <Result>(what: string | null, action: (erp: ErpSteps) => Result) =>
      erp.operation(onceLoaded(action), { what }),
    /** The same for who wants to know its end also when nobody waits for it. */
    begin: <Result>(what: string, action: (erp: ErpSteps) => Result) =>
      erp.begin(onceLoaded(action), { what }),
  }
}
