import type { CabeceraPedidoVenta } from '@tillora/common/sales/pedidoVenta'
import type { Cliente } from '@tillora/common/sujetos'
import { ref, shallowReactive, shallowRef } from 'vue'
import { useErpCall } from '@/composables/useErpCall'
import { onPageShown, usePage } from '@/js/common/pageStack'
import { t } from '@/js/i18n'
import { callDireccionesXidSujeto } from '@/js/services/masterData/lookups'
import { useAppOrdersStore } from '@/js/stores/appOrders'
import { formatDate, isDateNull, toDate } from '@/js/utils/date'
import { checkFilled } from '../checkFilled'
import { confirmDiscard } from '../order/confirmDiscard'
import { changedFields, newPedido } from '../order/pedido'
import { SALES_ORDER_PATHS } from '../salesOrderPaths'
import { useBloqueoSheet } from '@/components/common/reading/useBloqueoSheet'
import { fechaOf, usualDireccion } from './cabecera'

const DETAIL_PROPS = { nuevoPedido: true, navbarBtn: true }

function formOf(pedido: CabeceraPedidoVenta | null, keepsDates: boolean) {
  const dateOf = (fecha?: string) => (keepsDates && fecha && !isDateNull(fecha) ? toDate(fecha) : new Date())
  const salida = dateOf(pedido?.FechaSalida)
  salida.setSeconds(0)
  return {
    entrega: dateOf(pedido?.FechaEntrega) as Date | null,
    salida: salida as Date | null,
    hora: formatDate(salida, 'H:mm') as string | null,
    referencia: pedido?.Referencia ?? '',
    cliente: pedido?.Cliente ?? null,
    direccion: pedido?.DireccionEnvio ?? null,
  }
}

/** Undefined while something is missing. */
function cabeceraOf(form: ReturnType<typeof formOf>): CabeceraPedidoVenta | undefined {
  const { entrega, salida, hora, referencia, cliente, direccion } = form
  if (!entrega || !salida || !hora || !cliente || !direccion) return
  return {
    FechaEntrega: fechaOf(entrega),
    FechaSalida: fechaOf(salida, hora),
    Referencia: referencia || null,
    Cliente: cliente,
    DireccionEnvio: direccion,
  }
}

export function useCabecera(isEditing: boolean) {
  const store = useAppOrdersStore()
  const erp = useErpCall()
  const { stack, leave } = usePage()
  const { sheet, admit } = useBloqueoSheet()

  const source = isEditing || store.estadoPedidoCopiado ? store.actualOrder : null
  /** The order that this page works on. A new one has none until the first Next. */
  let workKey = source && store.workKey
  let hasGoneOn = false
  const ownOrder = () => (workKey === store.workKey ? store.actualOrder : null)

  /** As the page has opened. */
  const start = shallowRef(formOf(source, isEditing))
  /** Of a new order, which may be entered only the next morning. */
  const isForToday = ref(!isEditing)
  const form = shallowReactive({ ...start.value })

  // The header may have been edited from the order page, which the back key has just left.
  onPageShown(() => {
    if (!hasGoneOn || !ownOrder()) return
    isForToday.value = false
    Object.assign(form, (start.value = formOf(ownOrder(), true)))
  })

  async function chooseCliente(chosen: Cliente | null) {
    const cliente = (form.cliente = admit(chosen))
    form.direccion = null
    if (!cliente) return
    const direcciones = await erp.read(() => callDireccionesXidSujeto('', cliente.Sujeto?.Id ?? ''), {
      background: true,
      stillWanted: () => form.cliente?.Id === cliente.Id,
    })
    if (direcciones) form.direccion ??= usualDireccion(direcciones)
  }

  function filledCabecera(): CabeceraPedidoVenta | undefined {
    const { entrega, salida, hora, cliente, direccion } = form
    checkFilled([
      [t('common.deliveryDate'), entrega],
      [t('common.departureDate'), salida],
      [t('common.departureHour'), hora],
      [t('common.customer'), cliente],
      [t('common.address'), direccion],
    ])
    return cabeceraOf(form)
  }

  const returnToOrder = () => stack.returnTo(SALES_ORDER_PATHS.detail, DETAIL_PROPS)

  function next() {
    const cabecera = filledCabecera()
    if (!cabecera) return
    const before: Partial<CabeceraPedidoVenta> | undefined = isEditing ? cabeceraOf(start.value) : undefined
    // For a date that the order lacks the page shows today, and that is then a change.
    for (const field of ['FechaEntrega', 'FechaSalida'] as const)
      if (before && isDateNull(ownOrder()?.[field])) delete before[field]
    // What the page only shows may have been changed elsewhere, and has an hour that it does not show.
    if (ownOrder()) store.changeOrder(before ? changedFields(before, cabecera) : cabecera)
    else store.takeOrder(newPedido(cabecera))
    store.dataClient = cabecera.Cliente
    store.estadoPedidoCopiado = false
    workKey = store.workKey
    hasGoneOn = true
    return isEditing ? returnToOrder() : stack.open(SALES_ORDER_PATHS.detail, DETAIL_PROPS)
  }

  /** The back key leads here from the order's lines; one more would drop them. */
  async function discard() {
    const hasLines = hasGoneOn && !!ownOrder()?.lineasPedidoVenta.length
    if (hasLines && !(await confirmDiscard())) return
    store.resetValuesApp()
    await leave()
  }

  return {
    form,
    start,
    isForToday,
    sheet,
    chooseCliente,
    next,
    back: isEditing ? returnToOrder : discard,
    backKey: isEditing ? leave : discard,
  }
}
