/*
 * Pins down padding, rounding and parsing at their edges.
 */
import { expect, it } from 'vitest'
import { EstablecerLogitudFija, FormatearXDecimales, ParsearNumeroDesdeCadena } from './BkNumerationSupport'

it.each([
  [42, '0000042'],
  [0, '0000000'],
  [-5, '-000005'],
  [1.5, '00001.5'],
  [12345678, '12345678'],
])('writes %s in seven characters as %s', (numero, texto) =>
  expect(EstablecerLogitudFija(numero, 7)).toBe(texto),
)

// 1.005 is stored slightly below the tie, so it rounds down, while 0.125 is exact and goes up.
it.each([
  [1.1, 2, 1.1],
  [-2.5, 0, -3],
  [0.125, 2, 0.13],
  [1.005, 2, 1],
])('rounds %s to %s decimals as %s', (valor, decimales, redondeado) =>
  expect(FormatearXDecimales(valor, decimales)).toBe(redondeado),
)

// "1.234,5" becomes "1.234.5", and parsing stops at the second point.
it.each([
  ['12,5 kg', 12.5],
  [',5', 0.5],
  ['1.234,5', 1.234],
  ['', NaN],
])('reads "%s" as %s', (texto, numero) => expect(ParsearNumeroDesdeCadena(texto)).toBe(numero))
