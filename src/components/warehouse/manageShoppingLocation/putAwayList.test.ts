/*
 * Checks the working copy of a put-away list, its overall state and the choice of the line to
 * place next. `listOf` fills in whatever a case does not state, by default 10 to place at location
 * 1, and passes it all through `workingCopyOf`.
 */
import type { MercanciaListaDeUbicaciones } from '@tillora/common/warehouse/listas'
import { expect, it } from 'vitest'
import { existencia, ubicacion } from '../testStock'
import { leftToPlace, lineaToPlace, stateOf, workingCopyOf } from './putAwayList'

const listOf = (...lineas: Partial<MercanciaListaDeUbicaciones>[]) =>
  workingCopyOf({
    Serie: 'L',
    Numero: 1,
    TipoDocumentoOrigen: 0,
    DocumentoOrigen: null,
    Lineas: lineas.map((linea, Id) => ({
      Id,
      Articulo: existencia(0, 0).Articulo,
      Ubicacion: ubicacion(1),
      CantidadPosicionar: 10,
      ...linea,
    })),
  })

it('leaves out lines without a location, and shows goods that lie elsewhere as placed there', () => {
  // The one number serves as stock id, quantity and location, so the rows below can be read off
  // it.
  const at = (id: number, byDefault: number) =>
    existencia(id, id, { Ubicacion: ubicacion(id), UbicacionDefectoArticulo: ubicacion(byDefault) })
  const { Lineas } = listOf(
    { CantidadPosicionada: 6, MercanciaPosicionada: [at(1, 3), at(2, 3), at(3, 3)] },
    { Ubicacion: null },
    { Ubicacion: ubicacion(0) },
  )
  // Stock 1 lies at the line's own location and adds no row. Stocks 2 and 3 become full rows, and
  // only 3 lies at its default location. The lines with location null and location 0 are gone.
  expect(
    Lineas.map(linea => [
      linea.Ubicacion.Id,
      linea.CantidadPosicionada,
      leftToPlace(linea),
      linea.UbicadoEnUbicacionPorDefecto,
    ]),
  ).toEqual([
    [1, 6, 4, true],
    [2, 2, 0, false],
    [3, 3, 0, true],
  ])
})

// 11 of 10 leaves -1, which is not zero, so that list is not done. The excess of 1e-12 is rounded
// away and does count as done.
it.each([
  [[0, undefined], 'wait'],
  [[10, 0], 'now'],
  [[10, 11], 'now'],
  [[10, 9.9 + 0.1 + 1e-12], 'done'],
])('with %j of 10 placed the list is "%s"', (placed, state) => {
  expect(stateOf(listOf(...placed.map(CantidadPosicionada => ({ CantidadPosicionada }))))).toBe(state)
})

it("places an article's first line that has something left", () => {
  const { Lineas } = listOf(
    { CantidadPosicionada: 10 },
    { CantidadPosicionar: 10.1, CantidadPosicionada: 10 },
  )
  expect(leftToPlace(lineaToPlace(Lineas, 1)!)).toBe(0.1)
})
