/*
 * Joins the palletizing routes and procedures into one area, and adds its default parameters and
 * three menu entries. The behaviour lives in the imported modules, so a new route module has an
 * effect only once it is spread into the list here.
 */
import type { Area } from '../../area'
import { procedimientosOrigenes } from './procedures/origenes'
import { procedimientosPales } from './procedures/pales'
import { rutasCajas } from './routes/cajas'
import { rutasMultipunto } from './routes/multipunto'
import { rutasOrigenes } from './routes/origenes'
import { rutasPaleEnCurso } from './routes/paleEnCurso'
import { rutasPales } from './routes/pales'
import { rutasPartidas } from './routes/partidas'
import { rutasPedidos } from './routes/pedidos'

/**
 * Procedures are merged by name: if both modules defined the same one, the version from
 * procedimientosOrigenes would win, as it is spread last. The three menu entries share modulo and
 * submodulo and differ in lugar and Id, which run from 100 to 102 for lugar.
 */
export const area: Area = {
  routes: [
    ...rutasCajas,
    ...rutasMultipunto,
    ...rutasOrigenes,
    ...rutasPaleEnCurso,
    ...rutasPales,
    ...rutasPartidas,
    ...rutasPedidos,
  ],
  procedures: { ...procedimientosPales, ...procedimientosOrigenes },
  parameters: { EnvasadoPorDefectoPaletRecoleccion: 'CA-04', EnvasadoPorDefectoMarca: 'VEGA' },
  menu: [
    {
      lugar: 100,
      Id: 7633,
      modulo: 7529,
      submodulo: 7540,
      Formulario: '/production/traceability/palletizing/FrmPalletizingHome',
      nombres: ['Paletizado por pedidos', 'Palletizing by orders', 'Palettisation par commandes'],
    },
    {
      lugar: 101,
      Id: 6626,
      modulo: 7529,
      submodulo: 7540,
      Formulario: '/production/traceability/palletizing/FrmMultipointPalletizing',
      nombres: ['Paletizado múltiple', 'Multipoint palletizing', 'Palettisation multipoint'],
    },
    {
      lugar: 102,
      Id: 7635, // Free: the app's catalogue has no process for weighing.
      modulo: 7529,
      submodulo: 7540,
      Formulario: '/production/traceability/palletizing/FrmWeighingSystem',
      nombres: ['Pesaje de palés', 'Pallet weighing', 'Pesée des palettes'],
    },
  ],
}
