import type { Ruta } from '../route'
import { rutasAcceso } from './acceso'
import { rutasAplicacion } from './aplicacion'
import { rutasConfeccion } from './packing'
import { rutasProcedimientos } from './procedimientos'

export const rutas: Ruta[] = [...rutasAcceso, ...rutasAplicacion, ...rutasConfeccion, ...rutasProcedimientos]
