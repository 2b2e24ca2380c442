/*
 * Checks which order `fetchSaved` picks when several could be the new one.
 */
import { expect, it } from 'vitest'
import { fakeErp } from '@/js/services/fakeErp'
import { newPedido } from './pedido'
import { fetchSaved } from './pedidoInErp'

const erp = fakeErp()

it('takes no larger order of a colleague for the one that was saved', async () => {
  const cabecera = { FechaEntrega: '2026-03-01T00:00:00', FechaSalida: '', Referencia: '' }
  const sent = newPedido({ ...cabecera, Cliente: null, DireccionEnvio: null })
  const linea = (Id: number) => ({ Id, TipoLinea: 1, TextoLinea: `${Id}` })
  // All three pass the filters, as nothing sent rules them out. Fewest lines leaves 7 and 8, and
  // the higher id wins: 8.
  erp.answer = () => [
    { Id: 7, lineasPedidoVenta: [linea(1)] },
    { Id: 8, lineasPedidoVenta: [linea(2)] },
    { Id: 9, lineasPedidoVenta: [linea(3), linea(4)] },
  ]
  expect(await fetchSaved(sent)).toMatchObject({ Id: 8 })
})
