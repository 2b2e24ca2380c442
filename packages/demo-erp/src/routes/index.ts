import type { Ruta } from '../route'
import { rutasAcceso } from './acceso'
import { rutasAplicacion } from './aplicacion'
import { rutasConfeccion } from './packing'
import { rutasParametros } from './parametros'
import { rutasProcedimientos } from './procedimientos'

export const rutas: Ruta[] = [
  ...rutasAcceso,
  ...rutasAplicacion,
  ...rutasParametros,
  ...rutasConfeccion,
  ...rutasProcedimientos,
]
