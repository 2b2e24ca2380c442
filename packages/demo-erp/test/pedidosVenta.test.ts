/*
 * Saves, finds and deletes sales orders through the app's services and checks that planning,
 * picking and expeditions follow. An order is found by its reference, copied under a new one, and
 * then looked up in the three places before and after deletion.
 */
import { expect, it } from 'vitest'
import { copyOf } from '@/components/salesOrders/order/pedido'
import { NO_FILTERS } from '@/components/salesOrders/search/pedidoFilters'
import { callSalesOrderLinesAvailableForExpedition } from '@/js/services/expeditions/lookups'
import { callFetchPendingPlanificationsByDate } from '@/js/services/production/planner/planifications'
import { callObtenerPedidoVentaFecha } from '@/js/services/salesOrders/lookups'
import { callDeleteSaleOrder, callSaveSaleOrder } from '@/js/services/salesOrders/salesOrders'
import { callObtenerLineasPedidoVentaParaPicking } from '@/js/services/traceability/picking'
import { accepted, demoErp, payload } from './demoErp'

demoErp()

/**
 * The early start date keeps the period from hiding an order. The first hit is taken without a
 * check, so a reference that matches nothing gives undefined at run time.
 */
const pedidoCon = async (referencia: string) =>
  (await callObtenerPedidoVentaFecha({ ...NO_FILTERS, fechaInicio: '2000-01-01', referencia }, 1, 1, 0))[0]!

it('shows a saved order in planning, picking and expeditions until it is deleted', async () => {
  // A day in 2040 keeps other orders out of the results, so that each lookup can expect exactly
  // one hit, and none after deletion.
  await accepted(
    callSaveSaleOrder({
      ...copyOf(await pedidoCon('ALB-311')),
      Referencia: 'NUEVO',
      FechaSalida: '2040-03-07T07:05:00',
    }),
  )
  const { Id, Numero } = await pedidoCon('NUEVO')
  // The same day is written in a different form for each service that takes a date; the
  // expeditions lookup goes by order number instead.
  const shown = () =>
    Promise.all([
      callFetchPendingPlanificationsByDate({
        startDate: '07/03/2040 00:00',
        endDate: '07/03/2040 23:59',
        warehouseId: 1,
      }),
      payload(callObtenerLineasPedidoVentaParaPicking([{ FechaConsulta: '2040/3/7', EstadoLineaPedido: 4 }])),
      callSalesOrderLinesAvailableForExpedition(`${Numero}`),
    ])
  expect(await shown()).toMatchObject([[{}], [{ CantidadPalesTotales: 3 }], [{}]])
  await callDeleteSaleOrder(Id)
  expect(await shown()).toEqual([[], [], []])
})

it('keeps an order that is being packed', async () => {
  const pedido = await pedidoCon('77841')
  // The order is compared in full afterwards, so a refused deletion may not alter any field of it.
  expect(await callDeleteSaleOrder(pedido.Id)).toMatchObject({ Valor: false })
  expect(await pedidoCon('77841')).toEqual(pedido)
})
