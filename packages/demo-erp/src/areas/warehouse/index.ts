/*
 * Puts the warehouse area together from its stock, purchase and picking modules. Their routes all
 * hang below `/api/Almacen`, `sembrar` supplies the example data, and `records` is passed on for
 * the area's own collections.
 */
import type { Area } from '../../area'
import { below } from '../../route'
import { procedimientosCompras, rutaUbicar } from './compras'
import { procedimientosExistencias, rutaMovimiento } from './existencias'
import { sembrar } from './seeds'
import { procedimientosRecogida, rutasRecogida } from './ventas'

export { records } from './records'

/**
 * The procedures are merged by name, so a name used in two modules would keep only the later one.
 * Each `nombres` gives the Spanish, English and French text, in that order.
 */
export const area: Area = {
  block: 52,
  seed: sembrar,
  routes: below('/api/Almacen', [rutaMovimiento, rutaUbicar, ...rutasRecogida]),
  procedures: { ...procedimientosExistencias, ...procedimientosCompras, ...procedimientosRecogida },
  menu: [
    {
      lugar: 400,
      Id: 52001,
      modulo: 9576,
      Formulario: '/warehouse/manageItemLocation/frmManageItemLocationHome',
      nombres: ['Movimientos de mercancía', 'Stock movements', 'Mouvements de marchandise'],
    },
    {
      lugar: 401,
      Id: 9687,
      modulo: 9576,
      Formulario: '/warehouse/manageShoppingLocation/frmManageShoppingLocation',
      nombres: ['Gestionar ubicación compras', 'Put away purchases', 'Ranger les achats'],
    },
    {
      lugar: 402,
      Id: 9688,
      modulo: 9576,
      Formulario: '/warehouse/manageSalesLocation/frmManageSalesLocation',
      nombres: ['Gestionar ubicación ventas', 'Pick sales', 'Préparer les ventes'],
    },
  ],
}
