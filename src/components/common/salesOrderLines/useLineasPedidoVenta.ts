import type { ConId } from '@tillora/common/entidad'
import type { LineaPedidoVenta, PedidoVenta } from '@tillora/common/traceability/pedido'
import type { LineaPedidoVentaPicking } from '@tillora/common/traceability/picking'
import { computed, ref } from 'vue'
import { containsTyped } from '@/components/common/search/searchRecords'
import { useErpCall } from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { t } from '@/js/i18n'
import { callObtenerLineasPedidoVentaParaPicking } from '@/js/services/traceability/picking'
import { formatDate } from '@/js/utils/date'

/** Order lines by how much of them is reserved. */
export const statusRequestTypes = {
  SINRESERVA: 0,
  PARCIALMENTERESERVADO: 1,
  TOTALMENTERESERVADO: 2,
  NOTOTALMENTERESERVADO: 3,
  TODOS: 4,
} as const

/** Blank when the ERP does not tell the order. */
export const GetSalesOrderItemTitle = ({
  PedidoVenta: { Serie, Numero, Cliente },
  Orden,
}: LineaPedidoVenta) => (Numero ? `${Serie ?? ''} / ${Numero} - ${Orden} ${Cliente?.Nombre ?? ''}` : '')

const NO_PEDIDO: PedidoVenta = { Id: 0, Serie: null, Numero: 0, Cliente: null }

/** Without its line the ERP's row has the `Id` 0: it shows, and cannot be chosen. */
const filledUp = (row: LineaPedidoVentaPicking): LineaPedidoVentaPicking => ({
  ...row,
  LineaPedidoVenta: {
    ...(row.LineaPedidoVenta ?? { Id: 0, Orden: 0 }),
    PedidoVenta: row.LineaPedidoVenta?.PedidoVenta ?? NO_PEDIDO,
  },
})

/** Without an order that has been filled up here, for what goes back to the ERP. */
export const asTold = (linea: LineaPedidoVenta): ConId & Partial<LineaPedidoVenta> =>
  linea.PedidoVenta.Id ? linea : { ...linea, PedidoVenta: undefined }

/** The sales-order lines of a day. */
export function useLineasPedidoVenta(estado: () => number) {
  const erp = useErpCall()
  const loaded = ref<LineaPedidoVentaPicking[]>([])
  const cliente = ref('')
  const referencia = ref('')
  const openLoads = ref(0)
  const isLoaded = ref(false)
  /** The ERP may refuse because there are none. */
  const isRefused = ref(false)
  let day = new Date()

  async function load() {
    loaded.value = []
    isLoaded.value = isRefused.value = false
    const filtros = [{ FechaConsulta: formatDate(day, 'YYYY/M/D'), EstadoLineaPedido: estado() }]
    openLoads.value++
    const found = await erp.readAction(() => callObtenerLineasPedidoVentaParaPicking(filtros), {
      preloader: false,
      latest: 'lineas',
      onRefused({ Mensaje }) {
        isRefused.value = true
        BkNotification.Failure(Mensaje || t('production.info.couldNotQuerySalesOrderInformation'))
      },
    })
    openLoads.value--
    if (found === undefined) return
    loaded.value = (found ?? []).map(filledUp)
    isLoaded.value = true
  }

  function chooseDay(chosen: Date | null) {
    day = chosen ?? new Date()
    return load()
  }

  /** What has been reserved for a line since it was loaded. */
  function setReservados(idLinea: number, envases: number) {
    const row = loaded.value.find(({ LineaPedidoVenta: { Id } }) => Id === idLinea)
    if (row) row.EnvasesReservados = envases
  }

  const filter = (
    lineas: LineaPedidoVentaPicking[],
    text: string,
    textOf: (pedido: PedidoVenta) => string | undefined,
  ) =>
    text
      ? lineas.filter(({ LineaPedidoVenta }) => containsTyped(textOf(LineaPedidoVenta.PedidoVenta), text))
      : lineas
  const rows = computed(() => {
    const ofCliente = filter(loaded.value, cliente.value, pedido => pedido.Cliente?.Nombre)
    return filter(ofCliente, referencia.value, pedido => pedido.Referencia)
  })

  void load()
  return {
    loaded,
    rows,
    isLoaded,
    list: computed(() => {
      if (isLoaded.value || isRefused.value) return rows.value
      return openLoads.value ? 'loading' : 'failed'
    }),
    load,
    chooseDay,
    setReservados,
    cliente,
    referencia,
  }
}
