import type { Area } from '../../area'
import { procedimientos, rutas } from './rutas'
import { sembrar } from './semillas'

export { records } from './registros'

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
