/*
 * Pins the rules for counting, splitting, removing and choosing source pallets, above all where
 * national and imported fruit differ. The builders make pallets from short maps of batch Id to
 * quantity, and `quantities` turns batches back into text to compare. The functions under test
 * change their input in place, so the cases build their own pallets.
 */
import { FAMILIA_IMPORTACION, FAMILIA_NACIONAL } from '@tillora/common/traceability/pale'
import type { Partida } from '@tillora/common/traceability/partida'
import { expect, it } from 'vitest'
import {
  countEnvases,
  linesOf,
  numeroSerieOf,
  toSave,
  assignedPartidas,
  dumpedPartidas,
  setQuantity,
  removeLine,
  asLoaded,
  chosenVolcados,
  volcadosToOffer,
  type Origen,
} from './origenes'

/** Containers by batch. */
type Quantities = Record<number, number>

/**
 * Object keys are strings, hence the `+id`. Integer keys come out in ascending order, so { 7: 12,
 * 8: 5 } gives batch 7 first whatever order it was written in.
 */
const partidas = (quantities: Quantities): Partida[] =>
  Object.entries(quantities).map(([id, Cantidad]) => ({ Id: +id, Serie: 'P', Numero: +id, Cantidad }))
/**
 * Batches 7 and 8 with 10 and 0 containers read '7:10 8:0'.
 */
const quantities = (list: Partida[]) => list.map(({ Id, Cantidad }) => `${Id}:${Cantidad}`).join(' ')

/**
 * `CantidadEnvases` is 3 for each batch, unlike the quantities in the maps, so a test can tell
 * which of the two was counted. A batch both assigned and dumped is two separate objects here,
 * matched by Id alone.
 */
const ofFamilia =
  (familia: number) =>
  (Id: number, assigned: Quantities, dumped: Quantities = {}): Origen => ({
    Id,
    TipoArticuloFamiliaConfeccion: familia,
    ArticuloNumeroSerie: {
      NumeroSerie: `S${Id}`,
      DatosOrigen: partidas(assigned).map(Partida => ({ Id: 1, Partida, CantidadEnvases: 3 })),
    },
    MercanciaColaVolcado: partidas(dumped).map(Partidas => ({ Partidas })),
  })
const domestic = ofFamilia(FAMILIA_NACIONAL)
const imported = ofFamilia(FAMILIA_IMPORTACION)

// `perPale` holds the count expected for each pallet. With an imported first pallet, a national
// one with batches of 2 and 2 counts 4; with a national first pallet, an imported one with 2 and 5
// counts 2, its first batch.
it.each([
  [
    'a national pallet counts once, whatever its batches',
    [domestic(1, { 7: 12, 8: 12 }), domestic(2, {})],
    [12, 0],
  ],
  ['no family counts as national', [ofFamilia(0)(1, { 7: 4, 8: 4 })], [4]],
  ['imported batches add up', [imported(1, { 7: 10, 8: 5 })], [15]],
  ['an imported first pallet rules the others', [imported(1, { 7: 1 }), domestic(2, { 7: 2, 8: 2 })], [1, 4]],
  ['so does a national one', [domestic(1, { 7: 1 }), imported(2, { 7: 2, 8: 5 })], [1, 2]],
])('%s', (_, origenes, perPale) => {
  expect(toSave(origenes).map(origen => origen.ArticuloNumeroSerie?.CantidadEnvases)).toEqual(perPale)
  expect(countEnvases(origenes)).toBe(perPale.reduce((a, b) => a + b))
})

it('takes the containers reported beside the batches only for imported fruit', () => {
  // Two batches at 3 reported containers each make 6; the 450 and 390 are overwritten.
  expect(countEnvases(asLoaded([imported(1, { 7: 450, 8: 390 })]))).toBe(6)
  expect(countEnvases(asLoaded([domestic(1, { 7: 5 })]))).toBe(5)
})

it('shows a bare national pallet as one line, and a bare imported one not at all', () => {
  // The family constant serves as the Id too, and there is neither a serial number nor
  // merchandise.
  const origenes = [FAMILIA_NACIONAL, FAMILIA_IMPORTACION].map(Id => ({
    Id,
    TipoArticuloFamiliaConfeccion: Id,
  }))
  expect(linesOf(origenes, assignedPartidas)).toEqual([{ origen: origenes[0], partidas: [] }])
  expect(countEnvases(origenes)).toBe(0)
})

it('removes an imported batch, from the merchandise too, and the pallet with its last batch', () => {
  const origenes = [imported(1, { 7: 10, 8: 5 }, { 7: 10, 8: 5 })]
  removeLine(origenes, linesOf(origenes, assignedPartidas)[1]!)
  expect(countEnvases(origenes)).toBe(10)
  // The removed batch stays in the merchandise with quantity 0.
  expect(quantities(dumpedPartidas(origenes[0]!))).toBe('7:10 8:0')
  removeLine(origenes, linesOf(origenes, assignedPartidas)[0]!)
  expect(origenes).toEqual([])
})

it('removes the very line of a pallet that is listed twice', () => {
  // Both entries have Id 1, so only object identity can tell them apart.
  const origenes = [domestic(1, { 7: 1 }), domestic(1, { 8: 2, 9: 2 })]
  removeLine(origenes, linesOf(origenes, assignedPartidas)[1]!)
  expect(origenes).toEqual([domestic(1, { 7: 1 })])
})

it.each([
  ['whole when there are no origins', [], ['7 8 9']],
  ['whole when its batches stand under another pallet', [domestic(2, { 7: 1 })], ['7 8 9']],
  ['whole when it is listed without batches', [domestic(1, {})], ['7 8 9']],
  ['for each of its other batches when it is an origin', [domestic(1, { 7: 1 })], ['8', '9']],
  ['not at all when its batches are all listed', [domestic(1, { 7: 1 }), domestic(1, { 8: 1, 9: 1 })], []],
])('a dumped pallet is offered %s', (_, origenes, offered) => {
  // The dumped quantities are all 0 because offering looks at batch Ids, not amounts.
  const volcados = volcadosToOffer([domestic(1, {}, { 7: 0, 8: 0, 9: 0 })], origenes)
  expect(
    volcados.map(volcado =>
      dumpedPartidas(volcado)
        .map(({ Id }) => Id)
        .join(' '),
    ),
  ).toEqual(offered)
})

/**
 * Two offers, for batches 8 and 9, spread from one pallet and so holding the same
 * `ArticuloNumeroSerie` object. If choosing wrote to that shared object, both would end as '8:3
 * 9:3'.
 */
const split = volcadosToOffer([domestic(1, {}, { 7: 0, 8: 0, 9: 0 })], [domestic(1, { 7: 1 })])

// Keys are pallet Id and batch Id: '1-8' picks batch 8 of pallet 1. In the first case pallet 2
// also has a batch 8, but its key '2-8' is absent, so it drops out.
it.each([
  [
    'only what was touched, 0 included',
    [imported(1, {}, { 7: 9, 8: 9 }), imported(2, {}, { 8: 9 })],
    { '1-8': 0 },
    ['S1 8:0'],
  ],
  [
    'the quantity reaches the entries that a national pallet came with',
    [domestic(1, { 6: 99 }, { 7: 0 })],
    { '1-7': 4 },
    ['S1 6:4 7:4'],
  ],
  ['but not those of an imported one', [imported(1, { 6: 2 }, { 7: 0 })], { '1-7': 4 }, ['S1 6:2 7:4']],
  ['the offers of one pallet share no entries', split, { '1-8': 2, '1-9': 3 }, ['S1 8:2', 'S1 9:3']],
])('choosing: %s', (_, volcados, picked, expected) => {
  const chosen = chosenVolcados(volcados, picked)
  expect(chosen.map(origen => `${numeroSerieOf(origen)} ${quantities(assignedPartidas(origen))}`)).toEqual(
    expected,
  )
})

it("a later change of a chosen batch shows in the pallet's merchandise", () => {
  // The chosen batch is one object in both lists, so setting it through the assigned side changes
  // the dumped side.
  const [origen] = chosenVolcados([domestic(1, {}, { 7: 0 })], { '1-7': 4 })
  setQuantity(assignedPartidas(origen!), 2)
  expect(quantities(dumpedPartidas(origen!))).toBe('7:2')
})
