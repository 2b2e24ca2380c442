export const TipoCuenta = Object.freeze({ Proveedor: 0, Cliente: 1, Acreedor: 2 })

export const TipoEstadoPedidoArticuloRetornableLinea = Object.freeze({
  Pendiente: 0,
  ParcialmenteServida: 1,
  TotalmenteServida: 2,
  Rechazada: 3,
})

/** Whether a line hands containers over or takes them back. */
export const TipoMovimientoArticRetornables = Object.freeze({ Entrega: 0, Retira: 1 })

export const MarcarPedidoArticuloRetornableLinea = Object.freeze({
  Rechazadas: 0,
  Servidas: 1,
  Servir: 2,
  PendienteServir: 3,
})
