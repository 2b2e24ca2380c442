/*
 * Registers the box screens: it joins the seed, the routes and the procedures of its neighbours
 * with two menu entries under the same module and submodule, one for counting boxes per worker and
 * one for reading boxes onto pallets.
 */
import type { Area } from '../../area'
import { procedimientosCajas, rutasCajasDeLinea } from './routes'
import { sembrarCajas } from './seeds'

export const area: Area = {
  block: 45,
  seed: sembrarCajas,
  routes: rutasCajasDeLinea,
  procedures: procedimientosCajas,
  menu: [
    {
      lugar: 120,
      Id: 9724,
      modulo: 7529,
      submodulo: 9586,
      Formulario: '/production/individualProduction/countBoxPerWorker/FrmCountBoxPerWorkerHome',
      nombres: [
        'Recuento de cajas por trabajador',
        'Box count per worker',
        'Comptage des caisses par ouvrier',
      ],
    },
    {
      lugar: 121,
      Id: 9728,
      modulo: 7529,
      submodulo: 9586,
      Formulario: '/production/individualProduction/palletizingWithBoxReadings/FrmBoxReadingsPalletizing',
      nombres: ['Registro de cajas', 'Box readings', 'Lecture des caisses'],
    },
  ],
}
