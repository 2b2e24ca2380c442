/*
 * Checks how scanned codes are parsed and how the box list is merged with the ERP's answers. The
 * list cases are written in a shorthand: `caja` turns a string into a box with labels, the list
 * function runs on that, and `texto` turns the result back into a string to compare.
 */
import type { ArticuloElaborado } from '@tillora/common/traceability/caja'
import { expect, it } from 'vitest'
import { codigoDeBusqueda, registroDeEtiqueta } from './codigos'
import { cajaLocal, conCajasDelErp, esPendiente, rechazadas, registroLocal, registrosDe } from './listaCajas'

// The worker is expected without leading zeros: in "80EMB0000123", EMB follows the first two
// characters and 0000123 becomes "123". All zeros, or a label that is too short, give an empty
// worker, and "XYZ" after the seven digits is left out.
it.each([
  ['80EMB0000123', 'EMB', '123'],
  ['80EMB0000000', 'EMB', ''],
  ['800010100100XYZ', '001', '100100'],
  ['80EM', 'EM', ''],
])('label %s is activity "%s" of worker "%s"', (etiqueta, actividad, trabajador) => {
  expect(registroDeEtiqueta(etiqueta, { Id: 1 })).toMatchObject({
    IdUnicoCodigoBarras: etiqueta,
    ActividadProduccion: { Codigo: actividad },
    Trabajador: { Codigo: trabajador },
  })
})

it.each([
  ['1234567890123', '1234567890123'],
  ['12345678901234567890', '12345678901234567890'],
  ['ABCDEF12345678901234567890', '12345678901234567890'],
])('box %s is looked up as %s', (leido, buscado) => expect(codigoDeBusqueda(leido)).toBe(buscado))

/** "A? x y?" is box A with labels x and y; a question mark stands for unsaved. */
function caja(texto: string): ArticuloElaborado {
  // The Id comes from the letter, so "A" gets 65 both in the local list and in the ERP's, and "A?"
  // gets 0.
  const [propia, ...etiquetas] = texto
    .split(' ')
    .map(palabra => ({ codigo: palabra[0]!, Id: palabra[1] ? 0 : palabra.charCodeAt(0) }))
  const vacia = cajaLocal(propia!.codigo, propia!.Id)
  return {
    ...vacia,
    ArticuloRegistro: etiquetas.map(({ codigo, Id }) => ({ ...registroLocal(codigo, vacia), Id })),
  }
}
const palabra = (fila: { Id?: number; IdUnicoCodigoBarras: string; mensajeError?: string }) =>
  fila.IdUnicoCodigoBarras + (fila.Id ? '' : '?') + (fila.mensajeError ?? '')
const texto = (caja: ArticuloElaborado) => [caja, ...registrosDe(caja)].map(palabra).join(' ')

it.each([
  ['saved boxes are what the ERP says', ['A x', 'B'], ['B y', 'C'], ['B y', 'C']],
  ['an unsaved box stays, as the newest', ['A? x?', 'B'], ['B', 'C'], ['B', 'C', 'A? x?']],
  ['unsaved labels stay with their saved box', ['A x y?'], ['A x z'], ['A x z y?']],
  ['what a lost reply saved is pending no more', ['A? x? y?'], ['A x'], ['A x y?']],
  ['a box with unsaved labels that has left the pallet is unsaved again', ['A x?'], [], ['A? x?']],
])('after a reload %s', (_, locales, delErp, quedan) => {
  // In the lost reply case, x is in both lists and loses its question mark, while y is only local
  // and keeps it.
  expect(conCajasDelErp(locales.map(caja), delErp.map(caja)).map(texto)).toEqual(quedan)
})

it('after a save only the refused stay, each with its reason, and a refused box with its labels', () => {
  const enviadas = ['A? x?', 'B? x? y?', 'C? x?', 'D x?'].map(caja)
  const quedan = rechazadas(enviadas, {
    ERROR_AE: [
      { mensaje: '(llena)', tag: caja('A?') },
      { mensaje: '(ajena)', tag: caja('D') },
    ],
    ERROR_RA: [{ mensaje: '(baja)', tag: registroLocal('y', caja('B')) }],
  })
  // C is gone because nothing of it was refused. B keeps only y, since x was accepted, while A
  // keeps x because the box itself was refused.
  expect(quedan.map(texto)).toEqual(['A?(llena) x?', 'B? y?(baja)', 'D(ajena) x?'])
  expect(quedan.every(esPendiente)).toBe(true)
})
