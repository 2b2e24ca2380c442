import type { Ruta } from '../route'
import { rutasConfeccion } from './packing'
import { rutasProcedimientos } from './procedimientos'

export const rutas: Ruta[] = [...rutasConfeccion, ...rutasProcedimientos]
