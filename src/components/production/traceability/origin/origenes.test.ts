import { FAMILIA_IMPORTACION, FAMILIA_NACIONAL } from '@tillora/common/traceability/pale'
import type { Partida } from '@tillora/common/traceability/partida'
import { expect, it } from 'vitest'
import {
  contarEnvases,
  lineasDe,
  numeroSerieDe,
  paraGuardar,
  partidasAsignadas,
  partidasVolcadas,
  ponerCantidad,
  quitarLinea,
  recienCargados,
  volcadosElegidos,
  volcadosPorOfrecer,
  type Origen,
} from './origenes'

/** Containers by batch. */
type Cantidades = Record<number, number>

const partidas = (cantidades: Cantidades): Partida[] =>
  Object.entries(cantidades).map(([id, Cantidad]) => ({ Id: +id, Serie: 'P', Numero: +id, Cantidad }))
const cantidades = (lista: Partida[]) => lista.map(({ Id, Cantidad }) => `${Id}:${Cantidad}`).join(' ')

const deFamilia =
  (familia: number) =>
  (Id: number, asignadas: Cantidades, volcadas: Cantidades = {}): Origen => ({
    Id,
    TipoArticuloFamiliaConfeccion: familia,
    ArticuloNumeroSerie: {
      NumeroSerie: `S${Id}`,
      DatosOrigen: partidas(asignadas).map(Partida => ({ Id: 1, Partida, CantidadEnvases: 3 })),
    },
    MercanciaColaVolcado: partidas(volcadas).map(Partidas => ({ Partidas })),
  })
const nacional = deFamilia(FAMILIA_NACIONAL)
const importado = deFamilia(FAMILIA_IMPORTACION)

it.each([
  [
    'a national pallet counts once, whatever its batches',
    [nacional(1, { 7: 12, 8: 12 }), nacional(2, {})],
    [12, 0],
  ],
  ['no family counts as national', [deFamilia(0)(1, { 7: 4, 8: 4 })], [4]],
  ['imported batches add up', [importado(1, { 7: 10, 8: 5 })], [15]],
  [
    'an imported first pallet rules the others',
    [importado(1, { 7: 1 }), nacional(2, { 7: 2, 8: 2 })],
    [1, 4],
  ],
  ['so does a national one', [nacional(1, { 7: 1 }), importado(2, { 7: 2, 8: 5 })], [1, 2]],
])('%s', (_, origenes, porPale) => {
  expect(paraGuardar(origenes).map(origen => origen.ArticuloNumeroSerie?.CantidadEnvases)).toEqual(porPale)
  expect(contarEnvases(origenes)).toBe(porPale.reduce((a, b) => a + b))
})

it('takes the containers reported beside the batches only for imported fruit', () => {
  expect(contarEnvases(recienCargados([importado(1, { 7: 450, 8: 390 })]))).toBe(6)
  expect(contarEnvases(recienCargados([nacional(1, { 7: 5 })]))).toBe(5)
})

it('shows a bare national pallet as one line, and a bare imported one not at all', () => {
  const origenes = [FAMILIA_NACIONAL, FAMILIA_IMPORTACION].map(Id => ({
    Id,
    TipoArticuloFamiliaConfeccion: Id,
  }))
  expect(lineasDe(origenes, partidasAsignadas)).toEqual([{ origen: origenes[0], partidas: [] }])
  expect(contarEnvases(origenes)).toBe(0)
})

it('removes an imported batch, from the merchandise too, and the pallet with its last batch', () => {
  const origenes = [importado(1, { 7: 10, 8: 5 }, { 7: 10, 8: 5 })]
  quitarLinea(origenes, lineasDe(origenes, partidasAsignadas)[1]!)
  expect(contarEnvases(origenes)).toBe(10)
  expect(cantidades(partidasVolcadas(origenes[0]!))).toBe('7:10 8:0')
  quitarLinea(origenes, lineasDe(origenes, partidasAsignadas)[0]!)
  expect(origenes).toEqual([])
})

it('removes the very line of a pallet that is listed twice', () => {
  const origenes = [nacional(1, { 7: 1 }), nacional(1, { 8: 2, 9: 2 })]
  quitarLinea(origenes, lineasDe(origenes, partidasAsignadas)[1]!)
  expect(origenes).toEqual([nacional(1, { 7: 1 })])
})

it.each([
  ['whole when there are no origins', [], ['7 8 9']],
  ['whole when its batches stand under another pallet', [nacional(2, { 7: 1 })], ['7 8 9']],
  ['whole when it is listed without batches', [nacional(1, {})], ['7 8 9']],
  ['for each of its other batches when it is an origin', [nacional(1, { 7: 1 })], ['8', '9']],
  ['not at all when its batches are all listed', [nacional(1, { 7: 1 }), nacional(1, { 8: 1, 9: 1 })], []],
])('a dumped pallet is offered %s', (_, origenes, ofrecidos) => {
  const volcados = volcadosPorOfrecer([nacional(1, {}, { 7: 0, 8: 0, 9: 0 })], origenes)
  expect(
    volcados.map(volcado =>
      partidasVolcadas(volcado)
        .map(({ Id }) => Id)
        .join(' '),
    ),
  ).toEqual(ofrecidos)
})

const partido = volcadosPorOfrecer([nacional(1, {}, { 7: 0, 8: 0, 9: 0 })], [nacional(1, { 7: 1 })])

it.each([
  [
    'only what was touched, 0 included',
    [importado(1, {}, { 7: 9, 8: 9 }), importado(2, {}, { 8: 9 })],
    { '1-8': 0 },
    ['S1 8:0'],
  ],
  [
    'the quantity reaches the entries that a national pallet came with',
    [nacional(1, { 6: 99 }, { 7: 0 })],
    { '1-7': 4 },
    ['S1 6:4 7:4'],
  ],
  ['but not those of an imported one', [importado(1, { 6: 2 }, { 7: 0 })], { '1-7': 4 }, ['S1 6:2 7:4']],
  ['the offers of one pallet share no entries', partido, { '1-8': 2, '1-9': 3 }, ['S1 8:2', 'S1 9:3']],
])('choosing: %s', (_, volcados, elegidas, esperados) => {
  const elegidos = volcadosElegidos(volcados, elegidas)
  expect(elegidos.map(origen => `${numeroSerieDe(origen)} ${cantidades(partidasAsignadas(origen))}`)).toEqual(
    esperados,
  )
})

it("a later change of a chosen batch shows in the pallet's merchandise", () => {
  const [origen] = volcadosElegidos([nacional(1, {}, { 7: 0 })], { '1-7': 4 })
  ponerCantidad(partidasAsignadas(origen!), 2)
  expect(cantidades(partidasVolcadas(origen!))).toBe('7:2')
})
