import { cargaDe } from '@tillora/common/respuesta'
import { envasadoDePedido } from '@tillora/common/traceability/envasadoDePedido'
import type { LineaProduccion, PuntoPaletizado } from '@tillora/common/traceability/linea'
import { computed, ref, shallowRef, type Ref } from 'vue'
import { toastConnectionFailed, toastRefusal, type ErpCall } from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { t } from '@/js/i18n'
import { callObtenerPaleActivoSinPedidoPlanificado } from '@/js/services/traceability/paletizado/paleEnCurso'
import { callObtenerPedidosPlanificadosPuntoDePaletizado } from '@/js/services/traceability/paletizado/pedidos'
import { claveDe, estaEnCurso, trabajoDe, type PaleEnCurso, type Pedido, type Trabajo } from './trabajo'

const SIN_PEDIDOS = '214'
const SIN_PEDIDO = 'sin pedido'

/** The orders and the pallet in progress of the chosen point, and which of their cards is selected. */
export function useTrabajoDelPunto(
  erp: ErpCall,
  linea: Ref<LineaProduccion | null>,
  punto: Ref<PuntoPaletizado | null>,
) {
  /** Undefined while it is not known. */
  const trabajo = shallowRef<Trabajo>()
  /** What is on show may be out of date, so nothing is done with it. */
  const cargando = ref(false)
  const seleccion = ref<string>()
  let turno = 0
  let carga: Promise<unknown> = Promise.resolve()

  async function leer(idPunto: number, background: boolean, stillWanted: () => boolean) {
    const options = { preloader: false as const, background, stillWanted }
    const lista = await erp.read(async () => {
      const respuesta = await callObtenerPedidosPlanificadosPuntoDePaletizado(idPunto)
      if (!respuesta.Valor && respuesta.Codigo !== SIN_PEDIDOS) return { rechazo: respuesta }
      const pedidos = (respuesta.Valor && cargaDe(respuesta)) || []
      // Looked into here, where a reply that is no list of orders counts as a failed call.
      return { pedidos, hayEnCurso: pedidos.filter(estaEnCurso).length > 0 }
    }, options)
    if (lista?.rechazo && !background) toastRefusal(lista.rechazo)
    if (!lista?.pedidos) return
    const { pedidos, hayEnCurso } = lista
    if (hayEnCurso) return trabajoDe(pedidos, null)

    const completo = await erp.read(
      async () => {
        const respuesta = await callObtenerPaleActivoSinPedidoPlanificado(idPunto)
        return trabajoDe(pedidos, respuesta.Valor ? cargaDe(respuesta) : null)
      },
      { ...options, tellFailure: toastConnectionFailed },
    )
    // Unanswered, it leaves the orders to work with, but no ground for saying that the point is empty.
    return completo ?? (!background && pedidos.length ? trabajoDe(pedidos, null) : undefined)
  }

  /** Whether it brought news. In the `background` a failure, or anything the user has begun since, keeps what is on show. */
  async function actualizar(background: boolean) {
    const mio = ++turno
    const sigueValiendo = () => mio === turno && !(background && erp.busy.value)
    cargando.value = !background && !!punto.value
    const leido = punto.value ? await leer(punto.value.Id, background, sigueValiendo) : undefined
    if (!sigueValiendo()) return false
    if (leido || !background) trabajo.value = leido
    cargando.value = false
    return !!leido
  }

  const pedidos = computed(() => trabajo.value?.pedidos ?? [])
  const pedidoEnCurso = computed(() => pedidos.value.find(estaEnCurso) ?? null)
  const pedidoSeleccionado = computed(() => pedidos.value.find(otro => claveDe(otro) === seleccion.value))

  function paleDe(pedido: Pedido | null): PaleEnCurso | undefined {
    const que = pedido
      ? {
          envasado: pedido.TipoEnvasadoElementoProduccion ?? envasadoDePedido(pedido),
          reabierto: pedido.PaleReabierto,
        }
      : trabajo.value?.sinPedido
    if (que && linea.value && punto.value) return { linea: linea.value, punto: punto.value, pedido, ...que }
  }

  const paleEnCurso = computed(() => paleDe(pedidoEnCurso.value))
  /** The selected card, when it is that of a pallet in progress. */
  const paleSeleccionado = computed(() => {
    const pedido = pedidoSeleccionado.value
    if (pedido) return estaEnCurso(pedido) ? paleDe(pedido) : undefined
    return seleccion.value === SIN_PEDIDO ? paleDe(null) : undefined
  })

  /** Null for the pallet without order. */
  function seleccionar(pedido: Pedido | null) {
    if (punto.value?.UsoEnIntegracion)
      BkNotification.Toast(t('production.palletizing.info.palletizingPointInIntegrationProcess'))
    else seleccion.value = pedido ? claveDe(pedido) : SIN_PEDIDO
  }

  /** A refresh that is under way would undo what the user is doing to the list. */
  const descartarRefresco = () => void (cargando.value || turno++)

  return {
    trabajo,
    cargando,
    pedidos,
    pedidoEnCurso,
    pedidoSeleccionado,
    paleEnCurso,
    paleSeleccionado,
    seleccionar,
    descartarRefresco,
    deseleccionar: () => void (seleccion.value = undefined),
    cargar: () => (carga = actualizar(false)) as Promise<boolean>,
    refrescar: async () => !cargando.value && actualizar(true),
    /** Waits under the preloader for a load that is under way. */
    esperarCarga: async () => void (cargando.value && (await erp.read(() => carga))),
    reordenar(nuevos: Pedido[]) {
      descartarRefresco()
      if (trabajo.value) trabajo.value = { ...trabajo.value, pedidos: nuevos }
    },
  }
}
