import type { LineaProduccion, PuntoPaletizado } from '@tillora/common/traceability/linea'
import type { PartidaEnPuntoDevolcado } from '@tillora/common/traceability/partida'
import { computed, reactive, ref, shallowRef, watch } from 'vue'
import { useRememberedLinea } from '@/components/common/productionLine/useRememberedLinea'
import { isLocked, useErpCall } from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { usePage } from '@/js/common/pageStack'
import { t } from '@/js/i18n'
import { callObtenerPalesActivosEnLineaProduccion } from '@/js/services/traceability/paletizado/paleEnCurso'
import { useTraceabilityStore } from '@/js/stores/traceability'
import { puntoSubject } from '../puntoSubject'
import { signatureOf, stationOf } from './ledger/ledger'
import type { Quantities } from './ledger/mercancia'
import { useLedger } from './ledger/useLedger'

/** The panels beside the points. They read line and point from the store. */
export interface Panels {
  clear: () => void
  loadPartidas: () => unknown
  loadPales: () => unknown
  /** Meanwhile the page's batch may still be that of the point before. */
  isLoadingPartidas: () => boolean
}

export type Multipoint = ReturnType<typeof useMultipoint>

/** The line, its points and what is selected: the ground that every operation of the page works on. */
export function useMultipoint(panels: () => Panels | null) {
  const store = useTraceabilityStore()
  const erp = useErpCall()
  const { ledger, clearWork } = useLedger()
  const { isActive } = usePage()

  const { lineas, linea, chooseLinea, chooseRemembered } = useRememberedLinea({
    onChosen: loadLinea,
    onReturn() {
      // A page in front may have stored its own record of this line, and the panels read the store's.
      if (linea.value !== store.lineaDeProduccionSeleccionada) chooseRemembered()
    },
  })
  const state = ref<'loading' | 'loaded' | 'failed'>('loaded')
  const partida = shallowRef<PartidaEnPuntoDevolcado | null>(null)
  /** The selected point's new totals, until they are confirmed or cancelled. */
  const draft = shallowRef<Quantities | null>(null)
  /** In a total, which is no draft yet. */
  const isTyping = ref(false)
  const isEntering = computed(() => isTyping.value || !!draft.value)
  const pendingCalls = ref(0)
  /** By point: the newest request for the kilos of a packaging, which the point gets with the reply. */
  const assignments = new Map<number, Promise<unknown>>()

  const stations = computed(() => {
    const puntos = state.value === 'loaded' ? linea.value?.PuntosDePaletizado : null
    return puntos?.map(punto => stationOf(ledger, punto)) ?? []
  })
  const selected = computed(() =>
    stations.value.find(({ punto }) => punto.Id === store.puntoDePaletizadoSeleccionado?.Id),
  )
  watch(
    () => selected.value && signatureOf(selected.value),
    () => {
      draft.value = null
      isTyping.value = false // The fields are built anew, and may go without being left.
    },
    { flush: 'sync' },
  )

  /** The line cannot be changed until this has ended. */
  async function holdingLinea<Result>(call: Promise<Result>) {
    pendingCalls.value++
    return call.finally(() => pendingCalls.value--)
  }

  async function loadLinea(chosen: LineaProduccion | null) {
    store.puntoDePaletizadoSeleccionado = partida.value = null
    state.value = chosen ? 'loading' : 'loaded'
    panels()?.clear()
    if (!chosen) return

    panels()?.loadPartidas()
    const reply = await holdingLinea(
      erp.readReply(() => callObtenerPalesActivosEnLineaProduccion(chosen.Id), { preloader: false }),
    )
    state.value = reply ? 'loaded' : 'failed'
    if (!reply) return
    if (!stations.value.length) BkNotification.Failure(t('LineaSinPuntos'))
    // The ERP may refuse because there are none: the points are the line's own.
    else if (!reply.Valor) BkNotification.Toast(reply.Mensaje)
  }

  /** Another point, or another page, would take what was typed with it. */
  function mayLeave() {
    if (isEntering.value) BkNotification.Failure(t('DescartarCambiosCantidadesPedido'))
    return !isEntering.value
  }

  /** Whether the point is now the selected one. */
  function select(punto: PuntoPaletizado) {
    if (punto.Id === selected.value?.punto.Id) return true
    if (!mayLeave()) return false
    store.puntoDePaletizadoSeleccionado = punto
    panels()?.loadPales()
    return true
  }

  /** The work at this point is done. An operator who has gone on to another point or page keeps that selection. */
  function release(punto: PuntoPaletizado) {
    if (isActive.value && punto.Id === selected.value?.punto.Id) store.puntoDePaletizadoSeleccionado = null
  }

  /** Goods whose finish is waited for can be neither sent again nor taken off. Without a point, it asks about all. */
  function isAwaitingFinish(punto?: PuntoPaletizado) {
    const puntos = punto ? [punto] : ledger.mercancia.map(({ PuntoDePaletizado }) => PuntoDePaletizado)
    const isAwaiting = isLocked(puntos.map(puntoSubject))
    if (isAwaiting) BkNotification.Failure(t('common.stillWaiting'))
    return isAwaiting
  }

  async function whileAssigning<Result>({ Id }: PuntoPaletizado, call: Promise<Result>) {
    assignments.set(Id, call)
    return call.finally(() => assignments.get(Id) === call && assignments.delete(Id))
  }

  /** Meanwhile goods and a finish would go by the packaging and the order that the point had before. */
  function isAwaitingAssignment({ Id }: PuntoPaletizado) {
    if (assignments.has(Id)) BkNotification.Failure(t('production.multipoint.stillAssigning'))
    return assignments.has(Id)
  }

  function PartidadEnPuntoDeVolcadoSeleccionada(chosen: PartidaEnPuntoDevolcado | null) {
    store.partidaSeleccionada = partida.value = chosen
  }

  function RestablecerFormularioPaletizadoMultiple() {
    clearWork()
    store.puntoDePaletizadoSeleccionado = null
    BkNotification.Toast(t('production.multipoint.formReset'))
  }

  return reactive({
    ledger,
    panels,
    lineas,
    linea,
    state,
    stations,
    selected,
    partida,
    draft,
    isTyping,
    isEntering,
    pendingCalls,
    holdingLinea,
    mayLeave,
    select,
    release,
    isAwaitingFinish,
    whileAssigning,
    isAwaitingAssignment,
    LineaProduccionSeleccionada: chooseLinea,
    PartidadEnPuntoDeVolcadoSeleccionada,
    RestablecerFormularioPaletizadoMultiple,
  })
}
