/*
 * Merges two groups of procedures; the later group wins an equal name.
 */
import type { Procedimientos } from '../procedure'
import { procedimientosEntorno } from './entorno'
import { procedimientosConfeccion } from './packing'

export const procedimientos: Procedimientos = { ...procedimientosEntorno, ...procedimientosConfeccion }
