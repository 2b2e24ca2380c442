import { procedimientosMaestros } from './maestros'

export const procedimientosConfeccion = { ...procedimientosMaestros }
