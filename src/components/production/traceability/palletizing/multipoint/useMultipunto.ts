import type { LineaProduccion, PuntoPaletizado } from '@tillora/common/traceability/linea'
import type { PartidaEnPuntoDevolcado } from '@tillora/common/traceability/partida'
import { computed, reactive, ref, shallowRef, watch } from 'vue'
import { useRememberedLinea } from '@/components/common/productionLine/useRememberedLinea'
import { isLocked, toastRefusal, useErpCall } from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { usePage } from '@/js/common/pageStack'
import { t } from '@/js/i18n'
import { callObtenerPalesActivosEnLineaProduccion } from '@/js/services/traceability/paletizado/paleEnCurso'
import { useTraceabilityStore } from '@/js/stores/traceability'
import { puntoSubject } from '../puntoSubject'
import { firmaDe, puestoDe } from './libro/libro'
import type { Cantidades } from './libro/mercancia'
import { useLibro } from './libro/useLibro'

/** The panels beside the points. They read line and point from the store. */
export interface Paneles {
  vaciar: () => void
  cargarPartidas: () => unknown
  cargarPales: () => unknown
  /** Meanwhile the page's batch may still be that of the point before. */
  cargandoPartidas: () => boolean
}

export type Multipunto = ReturnType<typeof useMultipunto>

/** The line, its points and what is selected: the ground that every operation of the page works on. */
export function useMultipunto(paneles: () => Paneles | null) {
  const store = useTraceabilityStore()
  const erp = useErpCall()
  const { libro, vaciarLibro } = useLibro()
  const { isActive } = usePage()

  const { lineas, linea, chooseLinea, chooseRemembered } = useRememberedLinea({
    asStored: true, // A point's changed location lives in that record.
    onChosen: loadLinea,
    onReturn() {
      // A page in front may have stored its own record of this line, and the panels read the store's.
      if (linea.value !== store.lineaDeProduccionSeleccionada) chooseRemembered()
    },
  })
  const estado = ref<'cargando' | 'cargada' | 'fallida'>('cargada')
  const partida = shallowRef<PartidaEnPuntoDevolcado | null>(null)
  /** The selected point's new totals, until they are confirmed or cancelled. */
  const edicion = shallowRef<Cantidades | null>(null)
  const llamadasPendientes = ref(0)

  const puestos = computed(() => {
    const puntos = estado.value === 'cargada' ? linea.value?.PuntosDePaletizado : null
    return puntos?.map(punto => puestoDe(libro, punto)) ?? []
  })
  const seleccionado = computed(() =>
    puestos.value.find(({ punto }) => punto.Id === store.puntoDePaletizadoSeleccionado?.Id),
  )
  watch(
    () => seleccionado.value && firmaDe(seleccionado.value),
    () => (edicion.value = null),
    { flush: 'sync' },
  )

  /** The line cannot be changed until this has ended. */
  async function pendiente<Resultado>(llamada: Promise<Resultado>) {
    llamadasPendientes.value++
    return llamada.finally(() => llamadasPendientes.value--)
  }

  async function loadLinea(elegida: LineaProduccion | null) {
    store.puntoDePaletizadoSeleccionado = partida.value = null
    estado.value = elegida ? 'cargando' : 'cargada'
    paneles()?.vaciar()
    if (!elegida) return

    paneles()?.cargarPartidas()
    const pales = await pendiente(
      erp.readAction(() => callObtenerPalesActivosEnLineaProduccion(elegida.Id), {
        preloader: false,
        onRefused: toastRefusal,
      }),
    )
    estado.value = pales === undefined ? 'fallida' : 'cargada'
    if (pales !== undefined && !puestos.value.length) BkNotification.Toast(t('LineaSinPuntos'))
  }

  /** Whether the point is now the selected one. */
  function seleccionar(punto: PuntoPaletizado) {
    if (punto.Id === seleccionado.value?.punto.Id) return true
    if (edicion.value) return (BkNotification.Toast(t('DescartarCambiosCantidadesPedido')), false)
    store.puntoDePaletizadoSeleccionado = punto
    paneles()?.cargarPales()
    return true
  }

  /** The work at this point is done. An operator who has gone on to another point or page keeps that selection. */
  function soltar(punto: PuntoPaletizado) {
    if (isActive.value && punto.Id === seleccionado.value?.punto.Id)
      store.puntoDePaletizadoSeleccionado = null
  }

  /** Goods that are on their way can be neither sent again nor taken off. Without a point, it asks about all. */
  function isAwaitingFin(punto?: PuntoPaletizado) {
    const puntos = punto ? [punto] : libro.mercancia.map(({ PuntoDePaletizado }) => PuntoDePaletizado)
    const isAwaiting = isLocked(puntos.map(puntoSubject))
    if (isAwaiting) BkNotification.Toast(t('common.stillWaiting'))
    return isAwaiting
  }

  function PartidadEnPuntoDeVolcadoSeleccionada(elegida: PartidaEnPuntoDevolcado | null) {
    store.partidaSeleccionada = partida.value = elegida
  }

  function RestablecerFormularioPaletizadoMultiple() {
    vaciarLibro()
    store.puntoDePaletizadoSeleccionado = null
    BkNotification.Toast(t('production.multipoint.formReset'))
  }

  return reactive({
    libro,
    paneles,
    lineas,
    linea,
    estado,
    puestos,
    seleccionado,
    partida,
    edicion,
    llamadasPendientes,
    pendiente,
    seleccionar,
    soltar,
    isAwaitingFin,
    LineaProduccionSeleccionada: chooseLinea,
    PartidadEnPuntoDeVolcadoSeleccionada,
    RestablecerFormularioPaletizadoMultiple,
  })
}
