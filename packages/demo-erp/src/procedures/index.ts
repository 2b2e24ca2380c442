import type { Procedimientos } from '../procedure'
import { procedimientosConfeccion } from './packing'

export const procedimientos: Procedimientos = { ...procedimientosConfeccion }
