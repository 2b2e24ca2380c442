/*
 * Checks which reason a refusal ends up with: its own text first, then those of its refused
 * records, and an empty string when there is neither.
 */
import { expect, it } from 'vitest'
import { verdictOf } from './respuesta'

it.each([
  ['its own reason', 'Cerrado', [{ valor: false, mensaje: 'Sin stock' }], 'Cerrado'],
  [
    'those of its records',
    null,
    [
      { valor: true, mensaje: 'Bien' },
      { valor: false, mensaje: 'Sin stock' },
    ],
    'Sin stock',
  ],
  ['none', null, null, ''],
])('a refusal tells %s', (_, mensaje, respuestasValidacion, reason) =>
  expect(verdictOf({ valor: false, mensaje, respuestasValidacion })).toMatchObject({
    Valor: false,
    Mensaje: reason,
  }),
)
