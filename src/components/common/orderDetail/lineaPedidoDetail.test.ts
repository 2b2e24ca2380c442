/*
 * Checks which values `lineaPedidoDetail` gives for one order line, and in what order. Each case
 * has a name, the items asked for and the values expected; labels and the `wide` mark are not
 * compared.
 */
import { expect, it } from 'vitest'
import { lineaPedidoDetail, type DetailItem, type DetailedPedido } from './lineaPedidoDetail'

/**
 * `Marca` is absent and `AliasCliente` null, which must come out alike, while the empty `Texto`
 * must still give an entry.
 */
const pedido: DetailedPedido = {
  FechaSalida: '2024-03-05T19:30:00',
  OrdenProduccion: { Id: 1, Serie: '24', Numero: 118 },
  PuntoPaletizado: null,
  AliasCliente: null,
  Lote: { Codigo: 'L-7' },
  ObservacionesPedidoVenta: { Texto: '' },
  ObservacionesPorte: 'A 6 °C',
}

// The first case asks for the production order before the date and expects the date first.
it.each<[string, DetailItem[], string[]]>([
  ['only what is asked for, in its own order', ['OrdenProduccion', 'FechaSalida'], ['5/3/2024', '24/118']],
  ['nothing for missing or null fields', ['Marca', 'AliasCliente', 'UbicacionPalesProducidos'], []],
  [
    'observations as records or texts, empty ones too',
    ['ObservacionesPedidoVenta', 'ObservacionesPorte'],
    ['', 'A 6 °C'],
  ],
])('shows %s', (_, items, values) => {
  expect(lineaPedidoDetail(pedido, items).map(({ value }) => value)).toEqual(values)
})
