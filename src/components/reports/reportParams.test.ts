/*
 * Pins that a date parameter shows its plain day, and nothing for null or a placeholder date.
 */
import type { ParametroImpreso } from '@tillora/common/informes'
import { expect, it } from 'vitest'
import { textOf } from './reportParams'

it.each([
  ['2024-03-05T00:00:00', '2024-03-05'],
  ['1900-01-01T00:00:00', ''],
  ['0001-01-01T00:00:00Z', ''],
  [null, ''],
])('shows the date %s as "%s"', (Valor, text) => {
  expect(textOf({ TipoParametro: 'DateTime', Valor } as ParametroImpreso)).toBe(text)
})
