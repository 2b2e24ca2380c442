import type { Respuesta } from '@tillora/common/respuesta'
import type { PedidoPlanificadoLineaProduccion as Pedido } from '@tillora/common/traceability/planificacion'
import { useParamRef } from '@tillora/params'
import { ref } from 'vue'
import { useRememberedLinea } from '@/components/common/productionLine/useRememberedLinea'
import { alertConnectionFailed, toastRefusal, useErpCall, type ErpCall } from '@/composables/useErpCall'
import { usePolling } from '@/composables/usePolling'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { t } from '@/js/i18n'
import {
  callObtenerPedidosPlanificadosLineaProduccion as callPedidos,
  callObtenerRendimientosEstimadosLineasPedidosActivosDeXLineaProduccion as callRendimientos,
} from '@/js/services/traceability/gestionPedidos/pedidosDeLinea'
import { logError } from '@/js/utils/log'
import { countOf, lineaWorkers, pedidoWorkers } from './workers/workerCounts'

const YIELD_REFRESH_MS = 60_000

/** The orders that are planned on a line, with their yields and workers. */
export function usePlanningStatus() {
  const pedidos = ref<Pedido[] | null>(null)
  const isLoading = ref(false)
  const numeroTrabajadoresLinea = ref(0)
  const sharesWorkers = useParamRef('NumeroTrabajadoresManualLineasProduccionLineaPedido')

  const erp: ErpCall = useErpCall({ subject: () => linea.value && `linea:${linea.value.Id}`, reload: load })
  const { lineas, linea, chooseLinea } = useRememberedLinea({ onChosen: startAnew, onReturn: load })
  // An alert would end the refreshing until somebody taps it away.
  usePolling(
    () => loadYields({ background: true }),
    () => (pedidos.value?.length && !isLoading.value ? YIELD_REFRESH_MS : 0),
  )

  function show(list: Pedido[] | null) {
    pedidos.value = list
    isLoading.value = false
  }

  /** For a read whose failure takes the cards away. */
  const orEmptied = {
    onRefused(refusal: Respuesta) {
      show(null)
      toastRefusal(refusal)
    },
    tellFailure(error: unknown) {
      show(null)
      alertConnectionFailed(error)
    },
  }

  /** For a read that adds to the cards as they are now. */
  function forShownList(latest: string) {
    const list = pedidos.value
    return {
      latest,
      preloader: false,
      stillWanted: () => pedidos.value === list,
      onRefused: logError,
    } as const
  }

  function startAnew() {
    for (const read of ['pedidos', 'trabajadores']) erp.forget(read)
    show(null)
    numeroTrabajadoresLinea.value = 0
    return load()
  }

  async function load() {
    if (!linea.value) return
    const { Id } = linea.value
    isLoading.value = true
    const list = await erp.readAction(() => callPedidos(Id), {
      latest: 'pedidos',
      preloader: false,
      ...orEmptied,
      onRefused(refusal) {
        show([]) // The ERP may also refuse because there is none.
        toastRefusal(refusal)
      },
    })
    if (list === undefined) return
    show(list ?? [])
    void loadWorkers()
    void loadYields()
  }

  function refresh() {
    if (!linea.value) return BkNotification.Failure(t('production.planningStatus.chooseLine'))
    numeroTrabajadoresLinea.value = 0
    return load()
  }

  async function loadYields({ background = false } = {}) {
    if (!linea.value) return
    const productionLineId = linea.value.Id
    const yields = await erp.readAction(() => callRendimientos({ productionLineId }), {
      ...forShownList('rendimientos'),
      background,
    })
    if (yields === undefined) return
    for (const pedido of pedidos.value ?? [])
      pedido.Rendimiento = yields?.find(
        ({ LineaPedidoVenta }) => LineaPedidoVenta?.Id === pedido.IdLineaPedidoVenta,
      )
  }

  async function loadWorkers() {
    if (!linea.value) return
    const inProgress = pedidos.value?.filter(({ Estado }) => Estado === 'INICIADO') ?? []
    if (!sharesWorkers.value) for (const pedido of inProgress) void loadWorkersOf(pedido, linea.value.Id)

    const counted = await erp.readAction(lineaWorkers(linea.value).count, {
      ...forShownList('trabajadores'),
      onRefused: toastRefusal,
    })
    if (counted !== undefined) numeroTrabajadoresLinea.value = countOf(counted)

    if (!sharesWorkers.value) return
    const share = Math.floor(numeroTrabajadoresLinea.value / inProgress.length)
    for (const pedido of inProgress) pedido.NumeroTrabajadoresLineaPedido = share
  }

  async function loadWorkersOf(pedido: Pedido, idLinea: number) {
    const { count } = pedidoWorkers(idLinea, pedido.IdLineaPedidoVenta, pedido.Id_ParteProduccion)
    const counted = await erp.readAction(count, forShownList(`trabajadores:${pedido.IdLineaPedidoVenta}`))
    if (counted !== undefined) pedido.NumeroTrabajadoresLineaPedido = countOf(counted)
  }

  return {
    erp,
    lineas,
    linea,
    chooseLinea,
    pedidos,
    isLoading,
    numeroTrabajadoresLinea,
    sharesWorkers,
    orEmptied,
    load,
    refresh,
    loadWorkers,
  }
}
