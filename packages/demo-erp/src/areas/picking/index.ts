/*
 * Registers the picking area with its seed, routes, procedures, default entry location and menu
 * entry.
 */
import type { Area } from '../../area'
import { UBICACIONES } from '../../packing/seeds/ubicaciones'
import type { MovimientoPicking } from './movimientos'
import { procedimientosPicking, rutasPicking } from './routes'
import { sembrar } from './seeds'

/**
 * A function rather than a constant, so each call gives a new empty list and no two data sets
 * share their movements.
 */
export const records = () => ({ movimientosPicking: [] as MovimientoPicking[] })

export const area: Area = {
  block: 47,
  seed: sembrar,
  routes: rutasPicking,
  procedures: procedimientosPicking,
  parameters: { UbicacionDefectoEntrada: UBICACIONES.playa },
  menu: [
    {
      lugar: 110,
      Id: 7636,
      modulo: 7529,
      submodulo: 7540,
      Formulario: '/production/commercialization/picking/FrmPicking',
      nombres: ['Picking', 'Picking', 'Picking'],
    },
  ],
}
