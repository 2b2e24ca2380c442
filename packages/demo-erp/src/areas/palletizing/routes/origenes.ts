/*
 * Checks, works out and saves the source batches of the pallet in progress on a point. They are
 * kept in the origenes list of its open record, which the two writing routes replace as a whole
 * and do not add to. One route takes them from a dump that fits the order, and the other takes
 * what the operator has entered.
 */
import { FAMILIA_IMPORTACION, type VolcadosPorArticuloNumeroSerie } from '@tillora/common/traceability/pale'
import { cajasDelPale, partidaDe, registroAbierto, registroDelPale, sumar } from '../../../packing/buscar'
import { volcadosEnUso } from '../../../packing/volcados'
import { aceptada, below, get, post, rechazada, rechazar } from '../../../route'

export const rutasOrigenes = below('/api/Trazabilidad/Paletizado', [
  get('/DatosOrigenPuntoPaletizadoRegistroActivoTiempos', ({ datos, numero }) => {
    const { idPunto, envasado, reabierto } = registroAbierto(datos, numero('idPuntoPaletizado'))
    // A reopened pallet passes even when no dump is in use at the point.
    const tieneOrigen = reabierto || volcadosEnUso(datos, idPunto, envasado.Articulo).length
    return tieneOrigen ? aceptada() : rechazada('El palé no tiene datos de origen.')
  }),

  get('/CalcularDatosOrigenPorPedidoFinPale', ({ datos, numero }) => {
    const registro = registroAbierto(datos, numero('idPuntoPaletizado'))
    const idLineaPedido = numero('idLineaPedido')
    // With an order line, the dump must list it in a row that is still in use. With 0, only a dump
    // tied to no order will do.
    const volcado = volcadosEnUso(datos, registro.idPunto, registro.envasado.Articulo).find(({ pedidos }) =>
      idLineaPedido
        ? pedidos.some(fila => fila.idLineaPedido === idLineaPedido && !fila.fueraUso)
        : !pedidos.length,
    )
    if (!volcado) return rechazada('No hay ninguna partida volcada para el pedido.')
    // The dump is credited with a full pallet, not with the boxes linked so far: 96 for a pallet
    // of 96.
    registro.origenes = [
      { idPale: volcado.idPale, idPartida: volcado.idPartida, envases: registro.envasado.EnvasesPorPale },
    ]
    return aceptada()
  }),

  post<VolcadosPorArticuloNumeroSerie[]>(
    '/UpdateOriginDataOfAssignedBoxXSerialNumber',
    ({ datos, numero, body }) => {
      const registro =
        registroDelPale(datos, numero('idNumeroSerie')) ?? rechazar('El palé no está en curso.')
      // Outside imports, 40 repeated on two batches counts once as 40 and only the first batch is
      // kept. For imports, 25 and 15 are two entries that add up to 40.
      const origenes = body.flatMap(({ TipoArticuloFamiliaConfeccion, ArticuloNumeroSerie }) => {
        const DatosOrigen = ArticuloNumeroSerie?.DatosOrigen ?? []
        const pale =
          datos.pales.find(pale => pale.NumeroSerie === ArticuloNumeroSerie?.NumeroSerie) ??
          rechazar('El palé de origen no existe.')
        // Outside imports a source pallet has one quantity, repeated on each of its batches.
        const entradas =
          TipoArticuloFamiliaConfeccion === FAMILIA_IMPORTACION ? DatosOrigen : DatosOrigen.slice(0, 1)
        return entradas.map(({ Partida }) => ({
          idPale: pale.Id,
          idPartida: partidaDe(datos, Partida.Id).Id,
          envases: Number(Partida.Cantidad),
        }))
      })
      // The total must match the linked boxes exactly, and a mismatch leaves the earlier origins
      // in place.
      if (sumar(origenes, ({ envases }) => envases) !== cajasDelPale(datos, registro.idPale).length)
        return rechazada('Los envases de origen no coinciden con las cajas del palé.')
      // Batches entered with 0 are not stored.
      registro.origenes = origenes.filter(({ envases }) => envases > 0)
      return aceptada()
    },
  ),
])
