/*
 * Checks when an active batch matches a family: by the same family, or by a shared parent with an
 * equal filter flag. Missing input passes, but an empty list of batches does not.
 */
import { expect, it } from 'vitest'
import type { FamiliaArticulo } from './articulo'
import type { Partida } from './partida'
import { VerificarExistePartidaActivaParaFamilia } from './partidaActiva'

/**
 * Without `idSuperior` the parent stays undefined. Two such families must not match through their
 * equally absent parents, which one case below covers.
 */
const familia = (Id: number, idSuperior?: number, filtro = true) =>
  ({
    Id,
    FamiliaNivelSuperior: idSuperior && {
      Id: idSuperior,
      EsFiltroEnAsignacionPartidasOrigenTrazabilidad: filtro,
    },
  }) as FamiliaArticulo
const de = (Familia: FamiliaArticulo) => [{ Articulo: { Familia } } as Partida]

it.each([
  ['the same family', de(familia(1)), familia(1), true],
  ['a sister family', de(familia(2, 9)), familia(1, 9), true],
  ['a family of another parent', de(familia(2, 8)), familia(1, 9), false],
  ['a sister with another flag', de(familia(2, 9, false)), familia(1, 9), false],
  ['two families without parent', de(familia(2)), familia(1), false],
  ['no batch', [], familia(1), false],
  ['batches not known yet', null, familia(1), true],
  ['no family to look for', [], null, true],
])('%s', (_, partidas, buscada, existe) => {
  expect(VerificarExistePartidaActivaParaFamilia(partidas, buscada)).toBe(existe)
})
