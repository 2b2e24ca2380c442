import type { Area } from '../../area'
import { procedimientos } from './procedures'
import { rutas } from './routes'
import { sembrar } from './seeds'

export { records } from './records'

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
