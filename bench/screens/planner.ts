import type { Screen } from '../screen'

const ORDER_LINES = 300

export default {
  taps: ['Planificador de producción'],
  rows: ['.production-lines > section', '.planner-card'],
  limit: 1.5,
  /** A day's worth of the season's orders: those that are planned, and the first of those that wait. */
  async prepare({ erp: { datos } }) {
    const planned = new Set(datos.planificaciones.map(({ idLineaPedido }) => idLineaPedido))
    const today = datos.pedidos.find(({ Numero }) => Numero === 5701)?.FechaSalida
    const waiting = datos.lineasPedido.filter(({ Id }) => !planned.has(Id)).slice(0, ORDER_LINES)
    for (const { PedidoVenta } of waiting) PedidoVenta.FechaSalida = today
    datos.lineasPedido = [...datos.lineasPedido.filter(({ Id }) => planned.has(Id)), ...waiting]
  },
} satisfies Screen
