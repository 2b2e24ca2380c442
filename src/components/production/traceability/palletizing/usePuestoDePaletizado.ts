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
import { criteriosDeAlertas } from './criteriosDeAlertas'
import { useLineaYPunto } from './points/useLineaYPunto'
import { puntoSubject } from './puntoSubject'
import { useCuentasDeCajas } from './useCuentasDeCajas'
import { useTrabajoDelPunto } from './useTrabajoDelPunto'

const REFRESCO_MS = 30_000

/** The batches and the latest pallets, which load by themselves. */
export interface Paneles {
  vaciar: () => unknown
  recargar: () => Promise<unknown>
  refrescar: () => unknown
}

export type Puesto = ReturnType<typeof usePuestoDePaletizado>

/** All that the palletizing home shows of the chosen point, and when it is loaded. */
export function usePuestoDePaletizado(paneles: () => Paneles | null) {
  const store = useTraceabilityStore()
  const erp: ErpCall = useErpCall({
    subject: () => punto.value && puntoSubject(punto.value),
    reload: recargar,
  })
  const lugar = useLineaYPunto({ alElegir: cambiarDePunto, alVolver: recargar })
  const { linea, punto, puntos } = lugar
  const { cargar, refrescar, esperarCarga, ...estado } = useTrabajoDelPunto(erp, linea, punto)
  const cuentas = useCuentasDeCajas(erp, punto)
  const operacionesDePedidos = useGroupedOperations('frmPaletizado', 'PCTarjetaPlanificacion')
  /** Of all the points. Undefined until the ERP has told. */
  const palesActivos = shallowRef<ElementoPaleEnProduccion[]>()
  const cargaDePaneles = shallowRef<Promise<unknown>>()
  const guardandoOrden = ref(false)

  async function leerPalesActivos() {
    if (!puntos.value.length) return
    const leidos = await erp.read(() => FetchActivePalletsXPalletizingPoint(ObtenerCadenaIds(puntos.value)), {
      background: true,
      latest: 'palesActivos',
    })
    if (Array.isArray(leidos)) palesActivos.value = leidos
  }

  async function completar(carga: Promise<boolean>) {
    void leerPalesActivos()
    void cuentas.contarDelPale()
    if (!(await carga)) return
    const pedidos = estado.pedidos.value
    void cuentas.contarConfeccionados(pedidos)
    if (pedidos.length) void operacionesDePedidos.load(pedidos.map(pedido => pedido.IdLineaPedidoVenta))
  }

  /** Leaves the selection, the scroll position and the open forms as they are, and tells no failure. */
  function refrescarEnSilencio() {
    paneles()?.refrescar()
    return completar(refrescar())
  }
  usePolling(refrescarEnSilencio, REFRESCO_MS)

  async function recargarPaneles() {
    const carga = (cargaDePaneles.value = paneles()?.recargar())
    await carga
    if (cargaDePaneles.value === carga) cargaDePaneles.value = undefined
  }

  function recargar() {
    estado.deseleccionar()
    void recargarPaneles()
    return completar(cargar())
  }

  function cambiarDePunto() {
    estado.trabajo.value = undefined
    cuentas.olvidarPale()
    paneles()?.vaciar()
    return recargar()
  }

  watch(linea, () => (palesActivos.value = undefined))
  watch(estado.paleEnCurso, pale => pale || estado.cargando.value || cuentas.olvidarPale())

  watch([estado.pedidos, estado.cargando], ([pedidos, cargando]) => {
    store.criteriosDeBusquedaParaAlertasNotificacionDelUsuario =
      punto.value && !cargando ? criteriosDeAlertas(punto.value.Codigo, pedidos) : []
  })

  /** Meanwhile neither line nor point can be changed. */
  const ocupado = computed(
    () => estado.cargando.value || erp.busy.value || guardandoOrden.value || !!cargaDePaneles.value,
  )
  watch(ocupado, sigue => sigue || eventBus.emit('PCVisorDeAlertasYNotificaciones_actualizarNumeroAlertas'), {
    flush: 'post',
  })

  return {
    ...lugar,
    ...estado,
    cuentas,
    operacionesDePedidos,
    palesActivos,
    ocupado,
    recargar,
    /** After a change that leaves the same pallet in progress, and selected. */
    releer: () => completar(cargar()),
    guardandoOrden,
    erp,
    /** The one lock of all that is done to the point's pallets and orders. Nothing starts while their state is unknown. */
    operar: (operacion: (erp: ErpSteps) => unknown) =>
      erp.operation(async pasos => {
        await esperarCarga()
        if (estado.trabajo.value) await operacion(pasos)
        else if (punto.value) BkNotification.Toast(t('production.palletizing.empty.notLoaded'))
        else BkNotification.Toast(t('production.palletizing.info.needToSelectLineAndPalletizingPoint'))
      }),
  }
}
