/*
 * Checks which stored line and point `allowedDefaults` lets through, given the user's own lines.
 * Each row holds those lines, the stored line, the stored point's id, and the line and point id
 * expected back.
 */
import type { LineaProduccion, PuntoVolcado } from '@tillora/common/traceability/linea'
import { expect, test } from 'vitest'
import { allowedDefaults } from './puntoChoice'

const punto = (Id: number) => ({ Id }) as PuntoVolcado
const linea = (Id: number, ...puntos: number[]) =>
  ({ Id, PuntosDeVolcado: puntos.map(punto) }) as LineaProduccion
const own = linea(1, 11, 12)

test.each([
  ['the current record of a stored line', [own], linea(1), 12, own, 12],
  ["another user's line", [own], linea(2, 21), 21, null, null],
  ['a point of another line', [own, linea(2, 21)], own, 21, own, null],
  ['a point without a line', [own], null, 11, null, 11],
  ['lines that have not arrived', null, linea(2), 21, linea(2), 21],
])('defaults: %s', (_, lineas, stored, idPunto, expected, idExpected) => {
  // An expected null stays null here and is not wrapped into a point.
  expect(allowedDefaults(lineas, stored, punto(idPunto))).toEqual({
    linea: expected,
    punto: idExpected && punto(idExpected),
  })
})
