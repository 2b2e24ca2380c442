/*
 * Gathers the packing procedures in one record; a later spread replaces an equal name.
 */
import { procedimientosMaestros } from './maestros'
import { procedimientosOrigenes } from './origenes'
import { procedimientosPales } from './pales'

export const procedimientosConfeccion = {
  ...procedimientosMaestros,
  ...procedimientosPales,
  ...procedimientosOrigenes,
}
