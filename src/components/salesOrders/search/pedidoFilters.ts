import type { FiltrosPedidoVenta, PedidosDeCliente, PedidoVenta } from '@tillora/common/sales/pedidoVenta'
import dayjs from 'dayjs'
import { formatDayToISO, type DateValue } from '@/js/utils/date'

/** In the order in which the ERP takes them. */
export const NO_FILTERS: FiltrosPedidoVenta = {
  fechaInicio: null,
  fechaFin: null,
  fechaInicioEntrega: null,
  fechaFinEntrega: null,
  id_Pedido: null,
  id_Cliente: null,
  referencia: null,
}

export const deliveryWindow = (day: DateValue) => ({
  fechaInicioEntrega: formatDayToISO(day),
  fechaFinEntrega: formatDayToISO(dayjs(day).add(3, 'day').toDate()),
})

/** Whether a list of certain deliveries leaves that day out. */
export const leavesOut = (day: DateValue, filtros: FiltrosPedidoVenta | null) =>
  !!filtros?.fechaInicioEntrega &&
  !!filtros.fechaFinEntrega &&
  (formatDayToISO(day) < filtros.fechaInicioEntrega || formatDayToISO(day) > filtros.fechaFinEntrega)

/** A day that the month lacks rolls over into the next one. */
export function monthsFromToday(months: number) {
  const date = new Date()
  date.setMonth(date.getMonth() + months)
  return formatDayToISO(date)
}

export function groupByCustomer(pedidos: PedidoVenta[]) {
  const groups = new Map<string, PedidosDeCliente>()
  for (const pedido of pedidos) {
    const { Cliente, FechaEntrega } = pedido
    const key = `${Cliente?.Codigo}-${FechaEntrega}`
    const group = groups.get(key) ?? {
      NombreCliente: Cliente?.Nombre,
      CodigoCliente: Cliente?.Codigo,
      FechaEntrega,
      items: [],
    }
    group.items.push(pedido)
    groups.set(key, group)
  }
  return [...groups.values()]
}
