/*
 * Checks the rules of the contract screens that need no component: amounts, line ids, validation,
 * surfaces, the farmer search, parcel outlines and the addresses of the map service. Most cases
 * are tables of input and expected outcome, with the expected messages in Spanish and numbers
 * typed with a decimal comma. The small builders fill in just the properties that the tested
 * function reads and cast the rest away.
 */
import { expect, test } from 'vitest'
import type { ContractLine, FullFarmer, FullField } from '@/js/repositories/contracts/rows'
import { gisService } from '@/js/services/contracts/gis'
import {
  calculateFinalAmount,
  totalOf,
  validateContract,
  withDistinctIds,
  withLine,
} from './contract/contractRules'
import { fieldGroups, filterFarmersData } from './farmers/farmerGroups'
import { useSurface } from './forms/useSurface'
import { outlineOf } from './map/outline'

/**
 * These lines have an id and nothing else, so they suit the tests of ids and counts but not those
 * of amounts.
 */
const lines = (...ids: unknown[]) => ids.map(id => ({ id }) as ContractLine)
const idsOf = (list: ContractLine[]) => list.map(({ id }) => id)

// With type 0 the entered sum is divided: 100 over 3 kg gives 33.33333, and a quantity of 0 gives
// a price of 0 instead of Infinity. With type 1 it is multiplied, and rounding removes the binary
// remainder of 1.1 * 3.
test.each([
  [0, 3, 100, { price: 33.33333, amount: 100 }],
  [0, 1000, 350, { price: 0.35, amount: 350 }],
  [0, 0, 350, { price: 0, amount: 350 }],
  [1, 3, 1.1, { price: 1.1, amount: 3.3 }],
])('price type %i, %i kg and %d entered', (type, quantity, entered, line) =>
  expect(calculateFinalAmount(type, quantity, entered)).toEqual(line),
)

test('lines get ids of their own, and add up without a remainder', () => {
  // A new id is one below the lowest, so -3 leads to -4; with positive ids alone it starts at -1.
  expect(idsOf(withLine(lines(-1, -3), lines(0)[0]!))).toEqual([-1, -3, -4])
  expect(idsOf(withLine(lines(7), lines(0)[0]!))).toEqual([7, -1])
  // The first line gets -2 and not -1, because a later line already holds -1. The second 5 is a
  // duplicate and becomes -3, and the final 0 becomes -4.
  expect(idsOf(withDistinctIds(lines(undefined, 5, 5, -1, 0)))).toEqual([-2, 5, -3, -1, -4])
  expect(totalOf([{ amount: 0.1 }, { amount: 0.2 }] as ContractLine[])).toBe(0.3)
})

// The first fault found wins. Equal dates are allowed, as the last row shows.
test.each([
  ['', '2030-01-01', 1, 'Las fechas son obligatorias'],
  ['2030-01-02', '2030-01-01', 1, 'La fecha inicio tiene que ser menor que la fecha de fin'],
  ['2030-01-01', '2030-01-01', 0, 'Tiene que haber al menos una línea de contrato'],
  ['2030-01-01', '2030-01-01', 1, undefined],
])('a contract from "%s" to "%s" with %i lines', (startDate, endDate, count, text) =>
  expect(validateContract({ startDate, endDate, lines: lines(1).slice(0, count) })?.[0]).toBe(text),
)

// The limit of 20,000 m² is 2 ha. 1,234567 has more than four decimals, yet passes because it is
// the loaded 12,345.67 m² unchanged, while 1,23456 is refused. Without a unit the dot groups
// thousands, so 1.500 is 1500.
test.each([
  ['Ha', '0,0003', 3],
  ['Ha', '2', 20_000],
  ['Ha', '1,234567', 12_345.67],
  ['Ha', '1,23456', 'Como máximo 4 decimales.'],
  ['Ha', '0', 'Como mínimo 0,0001.'],
  ['Ha', '2,0001', 'Como máximo 2, la superficie de la finca.'],
  ['', '1500', 1500],
  ['', '1.500', 1500],
  ['', '1,5', 'Escriba un número sin decimales.'],
])('in "%s", %s typed over the 12345.67 m² of the ERP gives %s', (unit, typed, outcome) => {
  localStorage.setItem('unidadSuperficie', unit)
  const surface = useSurface(() => 20_000)
  surface.load(12_345.67)
  surface.text = typed
  // A message from the rule comes first; only when there is none is the stored number compared.
  expect(surface.rule(typed) ?? surface.stored).toBe(outcome)
})

const field = (name: string, ...varieties: string[]) =>
  ({ name, crops: varieties.map(varietyName => ({ varietyName })) }) as FullField
const FARMERS = [
  { id: 1, name: 'Ángel', code: 'P1', fields: [field('Alto', 'Navelina', 'Fino'), field('Bajo')] },
  { id: 2, name: 'Rosa', code: '', CompanyProvider: { business: 'CLV' }, fields: [] },
] as FullFarmer[]

// A match on the farmer keeps all fields, one on a field keeps all its crops, and one on a variety
// keeps that crop alone. Case is ignored but accents count, so "angel" finds nothing. A farmer
// without fields still yields one row.
test.each([
  ['ángel', ['1: Alto 2, Bajo 0']],
  ['angel', []],
  ['alto', ['1: Alto 2']],
  ['navel', ['1: Alto 1']],
  ['empresa: clv', ['2: none']],
])('the search for "%s" finds %j', (query, found) => {
  const rowOf = ({ field }: { field?: FullField }) => (field ? `${field.name} ${field.crops.length}` : 'none')
  expect(
    filterFarmersData(FARMERS, query).map(({ Id, items }) => `${Id}: ${items.map(rowOf).join(', ')}`),
  ).toEqual(found)
})

// The first of a name stays as it is, and the repeats are numbered from 1.
test('fields of one name are marked', () =>
  expect(fieldGroups(['N', 'S', 'N', 'N'].map(name => field(name))).map(({ name }) => name)).toEqual([
    'N',
    'S',
    'N *1',
    'N *2',
  ]))

test('a parcel is held one level shallower, and one without a shape is not taken', () => {
  const parcel = (coordinates: number[][][][]) => ({
    type: 'FeatureCollection' as const,
    features: [
      {
        type: 'Feature' as const,
        properties: { dn_surface: 12.9 },
        geometry: { type: 'MultiPolygon' as const, coordinates },
      },
    ],
  })
  // Two polygons go in and the first comes out, with the surface cut from 12.9 to 12.
  const taken = parcel([[[[1, 2]]], [[[3, 4]]]])
  expect(outlineOf(taken)).toMatchObject({
    surface: 12,
    outline: { features: [{ geometry: { coordinates: [[[1, 2]]] } }] },
  })
  // The parcel passed in must keep both of its polygons: the outline is a copy.
  expect(taken.features[0]?.geometry.coordinates).toHaveLength(2)
  expect(outlineOf(parcel([]))).toBeUndefined()
})

test('the register is asked in its own spelling, and only digits reach its filter', () => {
  const gis = gisService('//gis')
  const extent = { southWest: { lng: -1, lat: 39 }, northEast: { lng: -0.5, lat: 39.5 } }
  expect(gis.mapImageUrl(extent, 8, 6)).toBe(
    '//gis/gisw/ws/getmap/?LowerCorner=-1%2039&UpperCorner=-0.5%2039.5&width=8&height=6',
  )
  // The clicked point becomes a box that reaches 0.00000002 to each side. Here the corners end in
  // an encoded space, which the image address above lacks.
  expect(gis.featureInfoUrl(extent, { lng: 1, lat: 2 })).toBe(
    '//gis/gisw/ws/getfeatureinfo/?LowerCorner=-1%2039%20&UpperCorner=-0.5%2039.5%20&bboxgetfeatureinfo=0.99999998,1.99999998,1.00000002,2.00000002',
  )
  // "1) or (" is reduced to 1, and an empty part stays empty in the filter.
  const reference = {
    provincia: '',
    municipio: '1) or (',
    agregado: '2',
    zona: '3',
    poligono: '4',
    parcela: '5',
    recinto: '6',
  }
  expect(decodeURI(gis.referenceUrl(reference))).toBe(
    '//gis/gisw/ws/sigpac_ref/?cql_filter=(provincia= and municipio=1 and agregado=2 and zona=3 and poligono=4 and parcela=5 and recinto=6)',
  )
})
