/*
 * Exposes the returnable packaging calls, for balances, movements, order status, printing and
 * signatures, over the records in `datos`. Balances, saving and deleting go through
 * './movimientos', while status, prints and signatures are written here directly. Most handlers
 * first resolve the id they are given to a stored order, line or movement and only then write.
 */
import type { Imagen } from '@tillora/common/sales/firma'
import type {
  MovimientoArticRetornables,
  PedidoArticuloRetornable,
  PedidoArticuloRetornableLinea,
} from '@tillora/common/sales/retornables'
import { idsDe, porId } from '../../packing/buscar'
import { aceptada, below, del, get, post, rechazar } from '../../route'
import {
  borrarMovimiento,
  conSaldo,
  guardarMovimiento,
  lineaDePedido,
  movimientoDe,
  servirPedido,
} from './movimientos'

const conTag = <Tag>(Tag: Tag) => ({ ...aceptada(), Tag })

/**
 * On an order each line loses its `Concepto` before `conSaldo` gets it, whereas the lines of a
 * movement go in as sent. A body without `Lineas` is answered without them.
 */
export const rutas = below('/api/Comercializacion/PedidosArticulosRetornables', [
  post<PedidoArticuloRetornable>('/GetBalanceAndLimitReturnableOrder', ({ datos, body }) =>
    conTag({
      ...body,
      Lineas: body.Lineas?.map(linea =>
        conSaldo(datos, body.CuentaInventarioRetornable, { ...linea, Concepto: undefined }),
      ),
    }),
  ),

  post<MovimientoArticRetornables>('/GetBalanceAndLimitReturnableMovement', ({ datos, body }) =>
    conTag({
      ...body,
      Lineas: body.Lineas?.map(linea => conSaldo(datos, body.CuentaInvenRetornable, linea)),
    }),
  ),

  post<MovimientoArticRetornables>('/SaveReturnableItemMovement', ({ datos, body }) =>
    conTag(guardarMovimiento(datos, body)),
  ),

  post<PedidoArticuloRetornableLinea[]>('/CreateReturnableItemMovementFromOrder', ({ datos, body, query }) =>
    conTag(servirPedido(datos, body, query.selectedDepartureDate, query.selectedArrivalDate)),
  ),

  del('/DeleteReturnableMovement', ({ datos, numero }) => {
    borrarMovimiento(datos, movimientoDe(datos, numero('idMovement')))
    return aceptada()
  }),

  post('/ChangeOrderStatus', ({ datos, query, numero }) => {
    // The whole list is resolved before the loop body runs, so a lookup that throws leaves every
    // line with its old state.
    for (const linea of idsDe(query.idsLineas).map(id => lineaDePedido(datos, id)))
      linea.EstadoLinea = numero('estado')
    return aceptada()
  }),

  post('/PrintReturnableItemOrder', ({ datos, numero }) => {
    const { Id } = porId(datos.pedidosRetornables, numero('idImprimir')) ?? rechazar('El pedido no existe.')
    datos.impresosRetornables.push({ tipo: 'pedido', id: Id })
    return aceptada()
  }),

  post('/PrintReturnableItemMovement', ({ datos, numero }) => {
    datos.impresosRetornables.push({ tipo: 'movimiento', id: movimientoDe(datos, numero('idImprimir')).Id })
    return aceptada()
  }),

  post<Imagen[]>('/SaveMovementSign', ({ datos, body, numero }) => {
    const { Id } = movimientoDe(datos, numero('idMovimiento'))
    // Signing again replaces the earlier images, which keeps one entry per movement, as the `find`
    // in the reading route expects.
    datos.firmasRetornables = [
      ...datos.firmasRetornables.filter(({ idMovimiento }) => idMovimiento !== Id),
      { idMovimiento: Id, imagenes: body },
    ]
    return aceptada()
  }),

  get('/GetMovementSign', ({ datos, numero }) => {
    // The query name here is `idMovement`, while saving reads `idMovimiento`. An unsigned movement
    // gives an empty list.
    const { imagenes = [] } =
      datos.firmasRetornables.find(({ idMovimiento }) => idMovimiento === numero('idMovement')) ?? {}
    return conTag(
      imagenes.map(imagen => ({ ...imagen, Archivo: `data:image/jpeg;base64,${imagen.Archivo}` })),
    )
  }),
])
