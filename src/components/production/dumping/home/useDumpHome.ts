/*
 * Holds what is chosen on the dumping home page: a line, a point, the order lines tied to that
 * point and its production outputs. The choice starts from the line remembered in the store, or
 * else from the stored defaults. Line and point move together, as a line limits its points and a
 * point can name its line. `handOn` puts both into the store before the reading or recovery page
 * opens; on leaving, the point is put there without its order lines.
 */
import { findRecord, sameRecord } from '@tillora/common/entidad'
import type { LineaProduccion, PuntoVolcado } from '@tillora/common/traceability/linea'
import type { LineaPedidoVenta } from '@tillora/common/traceability/pedido'
import type { PuntoVolcadoElementoProduccion } from '@tillora/common/traceability/volcado'
import { useSettingRef } from '@tillora/settings'
import { computed, onScopeDispose, ref, shallowRef, watch } from 'vue'
import { useBusEvent } from '@/composables/useBusEvent'
import { TextoLogitudMaxima } from '@/js/common/BkChainSupport'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { usePage } from '@/js/common/pageStack'
import { watchSession } from '@/js/common/session'
import { t } from '@/js/i18n'
import { useTraceabilityStore } from '@/js/stores/traceability'
import { joinNames } from '@/js/utils/joinNames'
import { tellPuntoRequired } from '../dumpPlace'
import { lineasPedidoText } from '../dumpTexts'
import { useDumpNavigation } from '../useDumpNavigation'
import { allowedDefaults, puntoAfterChoosing } from './puntoChoice'

const ordersText = (lineas: LineaPedidoVenta[]) => TextoLogitudMaxima(lineasPedidoText(lineas), 60)

/** The list opens without the ticks of the last time: whoever adds one order takes the others off. */
function tellTied(tied: LineaPedidoVenta[], untied: LineaPedidoVenta[]) {
  if (!tied.length && !untied.length) return
  // Going from order line A/10-1 to A/11-2 names the second as tied and the first as no longer
  // tied.
  const text = joinNames(
    tied.length
      ? t('production.dump.orderLineSearch.tied', { orders: ordersText(tied) })
      : t('production.dump.orderLineSearch.untied'),
    !!untied.length && t('production.dump.orderLineSearch.noLonger', { orders: ordersText(untied) }),
  )
  BkNotification.Toast(text, 4000)
}

export function useDumpHome() {
  const store = useTraceabilityStore()
  const { stack } = usePage()
  const { openReading, openRecoveryHome } = useDumpNavigation()

  const lineas = computed(() => store.getLineasProduccion)
  // While the rows are null this gives null too, which `allowedDefaults` takes as "not loaded" and
  // then lets the stored values through unchecked.
  const loadedLineas = () => store.usuarioLineasProduccion && lineas.value
  const linea = shallowRef<LineaProduccion | null>(null)
  /** A copy: the order lines tied to it must not get into the stored lines or settings. */
  const punto = shallowRef<PuntoVolcado | null>(null)
  // Emptied when the point's id changes. Tying order lines replaces the point by a copy with the
  // same id, so the outputs stay.
  const salidasProduccion = shallowRef<PuntoVolcadoElementoProduccion[]>([])
  watch(
    () => punto.value?.Id,
    () => (salidasProduccion.value = []),
  )
  const popupConfiguracionVolcadoAbierto = ref(false)

  const untied = (chosen: PuntoVolcado | null) =>
    chosen && { ...chosen, LineasPedidoVentaAsociadas: undefined }

  function setLinea(chosen: LineaProduccion | null) {
    linea.value = chosen
    // A point that stays with the new line still loses its order lines, even when the same line is
    // chosen again.
    punto.value = untied(puntoAfterChoosing(chosen, punto.value))
  }

  function takeDefaults() {
    const defaults = allowedDefaults(
      loadedLineas(),
      useSettingRef('Volcado.LineaProduccionEstablecidaPorDefecto').value,
      useSettingRef('Volcado.PuntoVolcadoEstablecidoPorDefecto').value,
    )
    linea.value = defaults.linea
    // If the default is the point already held, its copy stays, and with it the order lines tied
    // to it.
    if (!sameRecord(punto.value, defaults.punto)) punto.value = untied(defaults.punto)
  }

  function start() {
    // Only the line is looked up, so no point is given; `setLinea` then settles the point. This
    // runs again when the user's lines arrive, and a remembered line that is not among them gives
    // way to the defaults.
    const remembered = allowedDefaults(loadedLineas(), store.lineaSeleccionadaEnVolcado, null).linea
    if (remembered) setLinea(remembered)
    else takeDefaults()
  }

  function releasePunto() {
    if (punto.value) store.puntoDeVolcadoSeleccionado = untied(punto.value)
  }

  function chooseLinea(chosen: LineaProduccion | null) {
    // Clearing the line also drops the point, so it must be released to the store before
    // `setLinea` runs. The remembered line is left alone here; `forgetLineaAndLeave` clears it.
    if (chosen) store.lineaSeleccionadaEnVolcado = chosen
    else releasePunto()
    setLinea(chosen)
  }

  function choosePunto(chosen: PuntoVolcado | null) {
    punto.value = untied(chosen)
    // The point's own record of its line is a short one, without points or lote mode.
    const own = chosen?.LineaProduccion
    // Looks in the user's lines first, then at the line now shown; the short record is the last
    // resort. A point without a line leaves the shown one in place.
    if (own) linea.value = findRecord([...lineas.value, linea.value], own) ?? own
  }

  function tieLineasPedido(LineasPedidoVentaAsociadas: LineaPedidoVenta[]) {
    // Read before the point is replaced below, or no order line would be found to have been taken
    // off.
    const before = punto.value?.LineasPedidoVentaAsociadas ?? []
    tellTied(
      LineasPedidoVentaAsociadas,
      before.filter(linea => !findRecord(LineasPedidoVentaAsociadas, linea)),
    )
    punto.value &&= { ...punto.value, LineasPedidoVentaAsociadas }
  }

  function handOn() {
    store.lineaDeProduccionSeleccionada = linea.value
    // Here the point keeps its order lines, unlike in `releasePunto`: the dump needs them to link
    // what it has dumped.
    store.puntoDeVolcadoSeleccionado = punto.value
  }

  function volcarMercancia() {
    if (!linea.value || !punto.value) return tellPuntoRequired()
    handOn()
    return openReading(salidasProduccion.value)
  }

  function abirMercanciaVolcada() {
    handOn()
    // Only the point is required, not the line: recovery can take the line from it.
    return punto.value ? openRecoveryHome() : tellPuntoRequired()
  }

  function forgetLineaAndLeave() {
    // With nothing remembered, the next `start` falls back to the defaults.
    store.lineaSeleccionadaEnVolcado = null
    return stack.back()
  }

  // Nothing waits for the user's lines after the sign-in.
  watch(() => !store.usuarioLineasProduccion, start, { immediate: true })
  useBusEvent('configuracionVolcadoMercanciaActualizada', hasNewDefaults => {
    popupConfiguracionVolcadoAbierto.value = false
    // Saving only the options closes the popup but leaves the current line, point and tied order
    // lines as they are.
    if (hasNewDefaults) takeDefaults()
  })
  const isSameSession = watchSession()
  // The page can also go because the session has ended; its point must not then be written into
  // the store for the next one.
  onScopeDispose(() => isSameSession() && releasePunto())

  return {
    lineas,
    linea,
    punto,
    salidasProduccion,
    popupConfiguracionVolcadoAbierto,
    chooseLinea,
    choosePunto,
    tieLineasPedido,
    volcarMercancia,
    abirMercanciaVolcada,
    forgetLineaAndLeave,
  }
}
