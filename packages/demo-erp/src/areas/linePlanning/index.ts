/*
 * Brings together the orders, incidents and outputs of the production lines as one area, with two
 * seeds, a menu entry for planning and another for outputs. The routes of the three modules are
 * joined into one list, while the procedures all come from the orders.
 */
import type { Area } from '../../area'
import { rutasIncidencias, type Incidencia } from './incidencias'
import { procedimientosPedidos, rutasPedidos } from './pedidos'
import { rutasSalidas } from './salidas'
import { sembrar, sembrarCampana } from './seeds'

/**
 * Each call returns new empty lists. The incident routes read and shorten the first; the output
 * routes look up counted containers in the second.
 */
export const records = () => ({
  incidenciasPlanificacion: [] as Incidencia[],
  /** Containers that the grader has counted at a point. Elsewhere the boxes read onto its pallet count. */
  envasesContados: [] as { idPunto: number; envases: number }[],
})

export const area: Area = {
  block: 43,
  seed: sembrar,
  seedLarge: sembrarCampana,
  routes: [...rutasPedidos, ...rutasIncidencias, ...rutasSalidas],
  procedures: procedimientosPedidos,
  parameters: { PermitirCrearOrdenYParteDeProduccionPorPedidoEnMovilidad: 'true' },
  menu: [
    {
      lugar: 20,
      Id: 6625,
      modulo: 7529,
      Formulario: '/production/traceability/manageProductionLines/FrmManageProductionLines',
      nombres: ['Planificación de líneas', 'Line planning', 'Planification des lignes'],
    },
    {
      lugar: 21,
      Id: 9671,
      modulo: 7529,
      Formulario: '/production/traceability/manageProductionOutputs/FrmManageProductionOutputs',
      nombres: ['Salidas de producción', 'Production outputs', 'Sorties de production'],
    },
  ],
}
