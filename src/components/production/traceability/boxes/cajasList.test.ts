/*
 * Tests how box and label codes are read, and how a pallet's list of boxes is merged with the
 * ERP's reply and reduced after a save. Lists are written in a shorthand: one helper builds a box
 * from a text such as "A? x", another turns the result back into such a text, so each expectation
 * reads as a line of words.
 */
import type { ArticuloElaborado } from '@tillora/common/traceability/caja'
import { expect, it } from 'vitest'
import { lookupCodigo, registroFromEtiqueta } from './cajaCodes'
import { localCaja, withErpCajas, isPending, refusedCajas, localRegistro, registrosOf } from './cajasList'

// In the third label, places 2 to 4 give 001 and the next seven, 0100100, lose their leading zero;
// the XYZ after them is ignored. A label cut short yields what is there, and no worker.
it.each([
  ['80EMB0000123', 'EMB', '123'],
  ['80EMB0000000', 'EMB', ''],
  ['800010100100XYZ', '001', '100100'],
  ['80EM', 'EM', ''],
])('label %s is activity "%s" of worker "%s"', (etiqueta, actividad, trabajador) => {
  expect(registroFromEtiqueta(etiqueta, { Id: 1 })).toMatchObject({
    IdUnicoCodigoBarras: etiqueta,
    ActividadProduccion: { Codigo: actividad },
    Trabajador: { Codigo: trabajador },
  })
})

it.each([
  ['1234567890123', '1234567890123'],
  ['12345678901234567890', '12345678901234567890'],
  ['ABCDEF12345678901234567890', '12345678901234567890'],
])('box %s is looked up as %s', (found, searched) => expect(lookupCodigo(found)).toBe(searched))

/** "A? x y?" is box A with labels x and y; a question mark stands for unsaved. */
function caja(text: string): ArticuloElaborado {
  // A saved word takes its letter's character code as Id, so A is 65 wherever it appears, and the
  // same box or label matches across lists.
  const [own, ...etiquetas] = text
    .split(' ')
    .map(word => ({ codigo: word[0]!, Id: word[1] ? 0 : word.charCodeAt(0) }))
  // The flag is overridden because a new local box is marked as unsynchronised even when it is
  // given an Id.
  const empty = { ...localCaja(own!.codigo, own!.Id), sinSincronizar: !own!.Id }
  return {
    ...empty,
    ArticuloRegistro: etiquetas.map(({ codigo, Id }) => ({ ...localRegistro(codigo, empty), Id })),
  }
}
/**
 * Any reason for refusal follows the question mark, as in "y?(baja)".
 */
const word = (row: { Id?: number; IdUnicoCodigoBarras: string; mensajeError?: string }) =>
  row.IdUnicoCodigoBarras + (row.Id ? '' : '?') + (row.mensajeError ?? '')
const text = (caja: ArticuloElaborado) => [caja, ...registrosOf(caja)].map(word).join(' ')

it.each([
  ['saved boxes are what the ERP says', ['A x', 'B'], ['B y', 'C'], ['B y', 'C']],
  ['an unsaved box stays, as the newest', ['A? x?', 'B'], ['B', 'C'], ['B', 'C', 'A? x?']],
  ['unsaved labels stay with their saved box', ['A x y?'], ['A x z'], ['A x z y?']],
  ['what a lost reply saved is pending no more', ['A? x? y?'], ['A x'], ['A x y?']],
  ['the labels of an earlier reading, saved late, are not taken over', ['A? y?'], ['A x'], ['A y?']],
  ['a box with unsaved labels that has left the pallet is unsaved again', ['A x?'], [], ['A? x?']],
])('after a reload %s', (_, locales, fromErp, remaining) => {
  // Without a third argument the list asked for is the current one, so nothing counts as changed
  // since the request.
  expect(withErpCajas(locales.map(caja), fromErp.map(caja)).map(text)).toEqual(remaining)
})

it('a reply shows nothing older than what was saved and taken off since it was asked for', () => {
  const asked = ['A x', 'B'].map(caja)
  const now = [caja('A x y'), caja('C')]
  // A was replaced by a new object after the request, so its label y survives the older reply. B
  // was taken off since and stays away, D is new from the ERP, and C, saved in the meantime, is
  // added last.
  expect(withErpCajas(now, ['A x', 'B', 'D'].map(caja), asked).map(text)).toEqual(['A x y', 'D', 'C'])
})

it('after a save only the refused stay, each with its reason, and a refused box with its labels', () => {
  const sent = ['A? x?', 'B? x? y?', 'C? x?', 'D x?'].map(caja)
  const remaining = refusedCajas(sent, {
    ERROR_AE: [
      { mensaje: '(llena)', tag: caja('A?') },
      { mensaje: '(ajena)', tag: caja('D') },
    ],
    ERROR_RA: [{ mensaje: '(baja)', tag: localRegistro('y', caja('B')) }],
  })
  // C was accepted whole and disappears. B itself was accepted, so it keeps only its refused label
  // y, while A and D keep their labels because the box was refused.
  expect(remaining.map(text)).toEqual(['A?(llena) x?', 'B? y?(baja)', 'D(ajena) x?'])
  expect(remaining.every(isPending)).toBe(true)
})
