/*
 * Declares the sales orders area, bringing together its seed, routes, procedures, one parameter
 * and a menu entry named in Spanish, English and French, in that order.
 */
import type { Area } from '../../area'
import { procedimientos, rutas } from './routes'
import { sembrar } from './seeds'

export { records } from './records'

export const area: Area = {
  block: 48,
  seed: sembrar,
  routes: rutas,
  procedures: procedimientos,
  parameters: { UnidadesLogisticasEnProducion: 'true' },
  menu: [
    {
      lugar: 310,
      Id: 9668,
      modulo: 7548,
      Formulario: '/commercialisation/salesOrder/frmSalesOrder',
      nombres: ['Pedidos de venta', 'Sales orders', 'Commandes de vente'],
    },
  ],
}
