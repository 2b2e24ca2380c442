/*
 * Runs the filter and the folding of volcados over small tables of cases. A filter case compares
 * the Ids that stay, a folding case the time, kilos and containers of the rows that stay, so the
 * records carry little more than the fields these helpers read.
 */
import type { ColaVolcado } from '@tillora/common/traceability/volcado'
import { expect, test } from 'vitest'
import { AgruparVolcadosYRecuperados, AplicarFiltrado } from './volcados'

/**
 * Serial number 100 is the start of 1000, and batch 12 differs from /12 by its slash alone, so a
 * looser comparison would keep both entries and fail.
 */
const volcados = [
  { Id: 1, NumeroSerie: '100', IdentificadorPartida: '12', FamiliaArticulo: { Nombre: 'LIMÓN (RAMA)' } },
  { Id: 2, NumeroSerie: '1000', IdentificadorPartida: '/12', FamiliaArticulo: null },
] as ColaVolcado[]

test.each([
  ['FamiliaArticulo', 'limon (r', [1]],
  ['FamiliaArticulo', '.*', []],
  ['FamiliaArticulo', '', [1]],
  ['IdentificadorUnicoCodigoDeBarras', '/12', [1]],
  ['IdentificadorUnicoCodigoDeBarras', '//12', [2]],
  ['NumeroSerie', '100', [1]],
] as const)('the filter %s "%s" keeps %j', (CampoFiltrante, Filtro, ids) => {
  expect(AplicarFiltrado(volcados, [{ CampoFiltrante, Filtro }]).map(({ Id }) => Id)).toEqual(ids)
})

type Entry = [time: string, kilos: number, envases: number]

// prettier-ignore
test.each<[string, Entry[], Entry[]]>([
  ['a part taken back', [['9:00', 100, 5], ['9:00', -30, -2]], [['9:00', 70, 3]]],
  ['all taken back, in kilos that add up badly', [['9:00', 0.1, 1], ['9:00', 0.2, 1], ['9:00', -0.3, -2]], []],
  ['another time', [['9:00', 100, 5], ['9:01', -30, -2]], [['9:00', 100, 5], ['9:01', -30, -2]]],
  ['no kilos', [['9:00', 0, 5]], []],
])('folding a lote: %s', (_, entries, shown) => {
  const lote = entries.map(([FechaInicio, Cantidad, CantidadEnvases]) => ({ FechaInicio, Cantidad, CantidadEnvases }) as ColaVolcado)
  // In the case that adds up badly, 0.1 + 0.2 - 0.3 gives about 5.6e-17 in floating point;
  // rounding makes it the 0 that drops all three rows.
  expect(AgruparVolcadosYRecuperados(lote).map(row => [row.FechaInicio, row.Cantidad, row.CantidadEnvases])).toEqual(shown)
})
