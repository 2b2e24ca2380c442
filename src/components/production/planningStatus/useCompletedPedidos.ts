import type { LineaProduccion } from '@tillora/common/traceability/linea'
import type { PedidoCompletadoLineaProduccion as Pedido } from '@tillora/common/traceability/planificacion'
import { computed, ref } from 'vue'
import { useRememberedLinea } from '@/components/common/productionLine/useRememberedLinea'
import { alertConnectionFailed, toastRefusal, useErpCall, type ErpCall } from '@/composables/useErpCall'
import soporteFechaYHora from '@/js/common/BKConversionSupport'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { confirm } from '@/js/common/feedback/confirm'
import { t } from '@/js/i18n'
import { callEliminarFechaFinCostesPedido } from '@/js/services/traceability/gestionPedidos/costes'
import { callObtenerPedidosCompletosLineaProduccionXJornada as callPedidos } from '@/js/services/traceability/gestionPedidos/pedidosDeLinea'

const jornadaOf = (day?: Date | null) => soporteFechaYHora.obtenerDDMMAA(day ?? new Date())

/** The orders whose costs ended on one working day. */
export function useCompletedPedidos() {
  const pedidos = ref<Pedido[] | null>(null)
  /** The rows stay when the line field is cleared, so they keep their own line. */
  const listed = ref<{ linea: LineaProduccion; jornada: string }>()
  const isLoading = ref(false)
  let jornada = jornadaOf()

  const erp: ErpCall = useErpCall({ subject: () => listed.value && `linea:${listed.value.linea.Id}`, reload })
  const { lineas, linea, chooseLinea } = useRememberedLinea({
    onChosen: load,
    onReturn: reload,
    remembers: false,
  })

  function show(list: Pedido[]) {
    pedidos.value = list
    isLoading.value = false
  }

  async function load(of?: LineaProduccion | null) {
    if (!of) return
    const isSameList = listed.value?.linea.Id === of.Id && listed.value.jornada === jornada
    if (!isSameList) pedidos.value = null
    listed.value = { linea: of, jornada }
    isLoading.value = true
    const list = await erp.readAction(() => callPedidos(of.Id, jornada), {
      latest: 'pedidos',
      preloader: false,
      onRefused(refusal) {
        show([]) // The ERP may also refuse because there is none.
        toastRefusal(refusal)
      },
      tellFailure(error) {
        isLoading.value = false
        alertConnectionFailed(error)
      },
    })
    if (list !== undefined) show(list ?? [])
  }

  function reload() {
    return load(listed.value?.linea)
  }

  function chooseDay(day: Date | null) {
    jornada = jornadaOf(day)
    return load(linea.value)
  }

  async function reopen({ Pedido: pedido, IdParteProduccionReal }: Pedido) {
    const title = t('production.common.reopenSalesOrder')
    const text = t('production.common.doYouWantToReopenOrder', { pedido })
    if (!(await confirm({ title, text, ok: t('common.continue'), onSheet: true }))) return
    const respuesta = await erp.writeAction(() => callEliminarFechaFinCostesPedido(IdParteProduccionReal), {
      what: `${title} · ${pedido}`,
      onRefused: toastRefusal,
    })
    if (!respuesta) return
    BkNotification.Toast(respuesta.Mensaje)
    await reload()
  }

  const isBusy = computed(() => isLoading.value || erp.busy.value)
  return { erp, lineas, linea, chooseLinea, chooseDay, listed, pedidos, isLoading, isBusy, reload, reopen }
}
