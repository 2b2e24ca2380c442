/*
 * Answers the calls that record stock counts, settle them, do both at once or delete them, and the
 * one that creates a lot.
 */
import type { RecuentoExistencia } from '@tillora/common/almacen'
import type { Lote } from '@tillora/common/traceability/partida'
import { siguienteId } from '../../packing/buscar'
import { below, del, lowerCase, post, rechazar, valida, veredictoDe } from '../../route'
import { contar, eliminar, recuentoDe, regularizar } from './recuentos'

type Lineas = RecuentoExistencia[]

const recuentos = [
  post<Lineas>('/Recuento', ({ datos, body }) => {
    for (const linea of body) contar(datos, linea)
    return valida()
  }),
  post<Lineas>('/RecuentoConRegularizacion', ({ datos, body }) => {
    for (const linea of body) regularizar(datos, contar(datos, linea))
    return valida()
  }),
  post<Lineas>('/Regularizacion', ({ datos, body }) => {
    // The map finishes before the loop starts, so every count is looked up before the first one is
    // settled.
    for (const recuento of body.map(({ Id }) => recuentoDe(datos, Id))) regularizar(datos, recuento)
    return valida()
  }),
  del<Lineas>('/Recuento', ({ datos, body }) => {
    // Each deletion gets its own verdict, so a refused one does not stop the rest. The overall
    // valor is true only if all succeeded, and also for an empty body.
    const respuestasValidacion = body.map(({ Id }) => veredictoDe(() => eliminar(datos, Id)))
    return { valor: respuestasValidacion.every(({ valor }) => valor), mensaje: '', respuestasValidacion }
  }),
]

export const rutasRecuento = below('/api/Almacen', [
  ...below('/RecuentoYRegularizacion', recuentos),
  post<Lote>('/Lotes', ({ datos, body: { Codigo } }) => {
    if (datos.lotes.some(lote => lote.Codigo === Codigo)) rechazar(`El lote ${Codigo} ya existe.`)
    const lote = { Id: siguienteId(datos), Codigo }
    // The stored lot carries idFamilia 0, while the reply holds just Id and Codigo.
    datos.lotes.push({ ...lote, idFamilia: 0 })
    return valida(lote)
  }),
]).map(lowerCase)
