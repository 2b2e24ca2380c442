/*
 * Gathers the planner's routes, procedures, seed, parameters and menu entry into the one area
 * object that the demo ERP takes. The work itself is in the imported modules, and the record
 * factory is passed on under the name records.
 */
import type { Area } from '../../area'
import { procedimientosExistencias } from './existencias'
import { procedimientosParadas, rutasParadas } from './paradas'
import { procedimientosPlanificacion, rutasPlanificacion } from './planificacion'
import { procedimientosPrevision, rutasRendimientos } from './prevision'
import { procedimientosPrioridades, rutasPrioridades } from './prioridades'
import { rutasPropuesta } from './propuesta'
import { sembrar } from './seeds'

export { crearRegistros as records } from './records'

/**
 * The procedures are merged by name, so a name repeated in a later spread would replace the
 * earlier one.
 */
export const area: Area = {
  block: 57,
  seed: sembrar,
  routes: [
    ...rutasParadas,
    ...rutasPlanificacion,
    ...rutasPrioridades,
    ...rutasPropuesta,
    ...rutasRendimientos,
  ],
  procedures: {
    ...procedimientosExistencias,
    ...procedimientosParadas,
    ...procedimientosPlanificacion,
    ...procedimientosPrevision,
    ...procedimientosPrioridades,
  },
  parameters: { HoraInicioJornada: '6' },
  menu: [
    {
      lugar: 40,
      Id: 10824,
      modulo: 7529,
      Formulario: '/production/productionPlanner',
      nombres: ['Planificador de producción', 'Production planner', 'Planificateur de production'],
    },
  ],
}
