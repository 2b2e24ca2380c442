/*
 * Registers the locations area: its block number, seed, routes and menu entry, plus a first record
 * that closes one seeded location.
 */
import type { Area } from '../../area'
import { rutasUbicaciones } from './routes'
import { ID_CERRADA, sembrarUbicaciones } from './seeds'

/**
 * Being a function, it builds a new list on each call.
 */
export const records = () => ({
  ubicacionesCerradas: [{ idUbicacion: ID_CERRADA, motivo: 'La ubicación está cerrada por limpieza.' }],
})

export const area: Area = {
  block: 44,
  seed: sembrarUbicaciones,
  routes: rutasUbicaciones,
  menu: [
    {
      lugar: 50,
      Id: 6622,
      modulo: 7529,
      Formulario: '/production/traceability/locationControl/FrmLocationControlHome',
      nombres: ['Ubicaciones', 'Locations', 'Emplacements'],
    },
  ],
}
