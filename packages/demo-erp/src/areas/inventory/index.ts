/*
 * Declares the stock count area: the collections it adds to the data, its seeds, routes and
 * procedures, and its menu entry.
 */
import type { Lote } from '@tillora/common/traceability/partida'
import type { Area } from '../../area'
import { procedimientosRecuento } from './procedures'
import type { Recuento } from './recuentos'
import { rutasRecuento } from './routes'
import { sembrarMateriales, sembrarPasillo } from './seeds'

/**
 * A function, so each call hands out new arrays and one data set cannot change the counts of
 * another. Only the first element of `opcionesRecuento` is read by the procedures.
 */
export const records = () => ({
  recuentos: [] as Recuento[],
  lotes: [] as (Lote & { idFamilia: number })[],
  /** Some installations go on listing a stock line that has its count. */
  opcionesRecuento: [{ listarContadas: false }],
})

export const area: Area = {
  block: 53,
  seed: sembrarMateriales,
  seedLarge: sembrarPasillo,
  routes: rutasRecuento,
  procedures: procedimientosRecuento,
  menu: [
    {
      lugar: 410,
      Id: 9689,
      modulo: 9576,
      Formulario: '/warehouse/inventoryRegularization/frmInventoryRegularizationHome',
      nombres: [
        'Recuento y regularización de inventario',
        'Stock count and adjustment',
        'Comptage et régularisation du stock',
      ],
    },
  ],
}
