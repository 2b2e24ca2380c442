import type { Area } from '../../area'
import { procedimientos } from './procedimientos'
import { rutas } from './rutas'
import { sembrar } from './semillas'

export { records } from './registros'

export const area: Area = {
  block: 50,
  seed: sembrar,
  routes: rutas,
  procedures: procedimientos,
  menu: [
    {
      lugar: 600,
      Id: 10886,
      modulo: 9632,
      Formulario: '/alhondiga/auctions/frmAuctions',
      nombres: ['Gestión de subasta', 'Auction', 'Vente aux enchères'],
    },
  ],
}
