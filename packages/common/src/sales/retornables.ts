/** Only the balance replies fill them in. */
interface SaldoYLimite {
  Saldo?: number
  Limite?: number
}

export interface PedidoArticuloRetornableLinea extends SaldoYLimite {
  Id: number
}

export interface PedidoArticuloRetornable {
  Id: number
  Lineas: PedidoArticuloRetornableLinea[]
}

export interface MovimientoArticRetornablesLinea extends SaldoYLimite {
  Id: number
}

export interface MovimientoArticRetornables {
  Id: number
  Lineas: MovimientoArticRetornablesLinea[]
}
