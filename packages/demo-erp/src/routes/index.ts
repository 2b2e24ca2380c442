/*
 * Joins the route lists of the areas into one array, in the order of the spreads. To a search that
 * stops at the first match, an earlier list hides an equal method and path in a later one.
 */
import type { Ruta } from '../route'
import { rutasAcceso } from './acceso'
import { rutasAlertas } from './alertas'
import { rutasAplicacion } from './aplicacion'
import { rutasDatosEntidad } from './datosEntidad'
import { rutasEntorno } from './entorno'
import { rutasConfeccion } from './packing'
import { rutasParametros } from './parametros'
import { rutasPersonalizaciones } from './personalizaciones'
import { rutasProcedimientos } from './procedimientos'
import { rutasTrabajadores } from './trabajadores'

export const rutas: Ruta[] = [
  ...rutasAcceso,
  ...rutasAlertas,
  ...rutasAplicacion,
  ...rutasDatosEntidad,
  ...rutasEntorno,
  ...rutasParametros,
  ...rutasPersonalizaciones,
  ...rutasConfeccion,
  ...rutasTrabajadores,
  ...rutasProcedimientos,
]
