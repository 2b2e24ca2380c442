import type { Ruta } from '../route'
import { rutasProcedimientos } from './procedimientos'

export const rutas: Ruta[] = [...rutasProcedimientos]
