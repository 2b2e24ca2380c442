import type { Imagen } from '@tillora/common/sales/firma'
import type {
  CuentaInventarioRetornable,
  MovimientoArticRetornables,
  PedidoArticuloRetornable,
} from '@tillora/common/sales/retornables'

export const records = () => ({
  cuentasRetornables: [] as CuentaInventarioRetornable[],
  /** What the holder had before the movements that are kept, and the most it may have. */
  saldosRetornables: [] as { idCuenta: number; idArticulo: number; inicial: number; limite: number }[],
  pedidosRetornables: [] as PedidoArticuloRetornable[],
  movimientosRetornables: [] as MovimientoArticRetornables[],
  /** The order line that a movement's line serves, by the latter's id. */
  serviciosRetornables: {} as Record<number, number>,
  numeracionRetornables: { movimiento: 20 },
  /** In bare Base64. */
  firmasRetornables: [] as { idMovimiento: number; imagenes: Imagen[] }[],
  impresosRetornables: [] as { tipo: 'pedido' | 'movimiento'; id: number }[],
})
