/*
 * Checks the rules for the entries of a line: which ticks survive a reload, who is shown, which
 * clockings end or move workers, and how names are sorted. Most cases build a list with `loaded`,
 * pass it through `entriesOf`, change some ticks, and pass a newer list with the former one as
 * `before`. Two cases cover helpers of the clocking folder that work on the same records.
 */
import dayjs from 'dayjs'
import { expect, it } from 'vitest'
import { marcajeOf, precedes } from '../clocking/marcaje'
import { startTextOf } from '../clocking/situacion'
import {
  endRecords,
  entriesOf,
  inSelection,
  lineChangeRecords,
  oncePerWorker,
  sortEntries,
  type LineEntry,
  type LoadedEntry,
} from './lineEntries'

const named = (Id: number, Nombre: string) => ({ Id, Codigo: Nombre, Nombre })
/**
 * Only labelling has the `ModoMarcaje` for which `lineChangeRecords` adds a closing record.
 */
const [packing, labelling, resting] = [
  named(1, 'packing'),
  { ...named(2, 'labelling'), ModoMarcaje: 1 },
  named(3, 'resting'),
]
const [here, there] = [named(1, 'here'), named(2, 'there')]

/**
 * Each call gives a new entry Id, as after a reload, so ticks can be found again only by worker
 * unless the same object is reused.
 */
let entryId = 0
const loaded = (
  Id: number,
  ActividadProduccion: LoadedEntry['ActividadProduccion'],
  NombreCompleto = '',
): LoadedEntry => ({
  Id: ++entryId,
  Trabajador: { Id, Codigo: `${Id}`, Sujeto: { Id, NombreCompleto } },
  ActividadProduccion,
  LineaProduccion: here,
})
/**
 * Those who are both shown and ticked.
 */
const selectedIds = (entries: LineEntry[]) =>
  inSelection(entries).flatMap(({ checked, Trabajador }) => (checked ? Trabajador.Id : []))

it('keeps ticks by worker, and ticks a newcomer only if all were', () => {
  const before = entriesOf([loaded(1, packing), loaded(2, packing), loaded(3, null), loaded(5, labelling)])
  const after = [
    loaded(1, resting),
    loaded(2, packing),
    loaded(3, null),
    loaded(4, packing),
    loaded(5, labelling),
  ]
  expect(selectedIds(entriesOf(after, before))).toEqual([1, 2, 3, 4, 5])

  before[1]!.checked = false
  // Worker 2 stays unticked, and newcomer 4 is not ticked because not all were before.
  expect(selectedIds(entriesOf(after, before))).toEqual([1, 3, 5])

  // Who is on no activity does not go along with those of the activities that are left.
  before[0]!.ActividadProduccion!.checked = false
  // The tick of packing is read from its first entry, so this one hides workers 2 and 4. Resting
  // is new: worker 1 shows, but without a tick.
  expect(selectedIds(entriesOf(after, before))).toEqual([5])
})

it('hides nobody for an activity that was not there to be unticked, but does not tick them', () => {
  const shownIds = (entries: LineEntry[]) => inSelection(entries).map(entry => entry.Trabajador.Id)
  const before = entriesOf([loaded(1, packing), loaded(2, packing), loaded(3, labelling)])
  before[2]!.ActividadProduccion!.checked = false
  const after = entriesOf([loaded(1, resting), loaded(2, packing), loaded(3, labelling)], before)
  expect(shownIds(after)).toEqual([1, 2])
  expect(selectedIds(after)).toEqual([2])

  // All activities left are labelling, which was unticked, so nobody would show. Everybody is
  // shown instead, worker 4 without an activity too, and nobody is ticked.
  const moved = entriesOf(
    [loaded(1, labelling), loaded(2, labelling), loaded(3, labelling), loaded(4, null)],
    before,
  )
  expect(shownIds(moved)).toEqual([1, 2, 3, 4])
  expect(selectedIds(moved)).toEqual([])
})

it('shows the next shift once the chosen one has left, also beside those without a shift', () => {
  const [morning, evening] = ['morning', 'evening'].map((Descripcion, Id) => ({ Id, Descripcion }))
  const late = { ...loaded(2, packing), TurnoHorario: evening }
  const before = entriesOf([{ ...loaded(1, packing), TurnoHorario: morning }, late, loaded(3, packing)])
  before[1]!.TurnoHorario!.checked = false
  // Morning was the ticked shift and is gone, and evening is unticked. So both workers are shown
  // and lose their ticks, even worker 3, who has no shift.
  expect(selectedIds(entriesOf([late, loaded(3, packing)], before))).toEqual([])
  expect(inSelection(entriesOf([late, loaded(3, packing)], before))).toHaveLength(2)
  // Once nobody with a shift is left, no other one can take over.
  expect(selectedIds(entriesOf([loaded(3, packing)], before))).toEqual([3])
})

it('gives a worker with two entries one new record, and closes what is clocked twice a second before', () => {
  const entries = entriesOf([loaded(1, packing), loaded(2, null), loaded(1, labelling)])
  // At midnight the second before falls on the day before, so a wrong day would show as well.
  // `told` cuts day and time out of `FechaHora`.
  const midnight = new Date(2025, 2, 5)
  const told = (marcajes: ReturnType<typeof endRecords>) =>
    marcajes.map(m =>
      [
        m.Trabajador.Id,
        m.ActividadProduccion?.Nombre,
        m.LineaProduccion?.Nombre,
        m.FechaHora.slice(8, 19),
      ].join(' '),
    )

  expect(oncePerWorker(entries)).toEqual(entries.slice(0, 2))
  // Worker 1 gets an end for each of the two activities; worker 2 is on none and gets no record.
  expect(told(endRecords(entries, here, midnight))).toEqual([
    '1 packing here 05T00:00:00',
    '1 labelling here 05T00:00:00',
  ])
  const workers = [1, 2, 4].map(id => loaded(id, null).Trabajador)
  // Packing is not closed. Labelling is, on its old line, a second before the new record. Worker 4
  // has no entry and still gets the new one.
  expect(told(lineChangeRecords(workers, entries, there, resting, midnight))).toEqual([
    '1 labelling here 04T23:59:59',
    '1 resting there 05T00:00:00',
    '2 resting there 05T00:00:00',
    '4 resting there 05T00:00:00',
  ])
})

it('sends no photo with a clocking', () => {
  const worker = { Id: 1, Codigo: '1', Sujeto: { Id: 1, Nombre: 'Ana', ImagenPerfil: { Archivo: 'photo' } } }
  const { Trabajador } = marcajeOf(worker, packing!, here!, new Date())
  // The photo becomes null and its key stays; the rest of the subject is unchanged.
  expect(Trabajador.Sujeto).toEqual({ Id: 1, Nombre: 'Ana', ImagenPerfil: null })
})

// Instants are compared, not texts: 11:00+02:00 is 09:00 UTC itself, so not later, while
// 04:00:01-05:00 is one second after it. Without a start there is nothing to precede.
it.each([
  ['2025-03-05T11:00:00+02:00', false],
  ['2025-03-05T04:00:01-05:00', true],
  ['2025-03-05T08:59:59Z', false],
  [null, false],
])('09:00 UTC precedes a start at %s: %s', (FechaInicio, isEarlier) =>
  expect(precedes(new Date('2025-03-05T09:00:00Z'), { FechaInicio })).toBe(isEarlier),
)

it('tells the day of a start that is not of today', () => {
  const yesterday = dayjs().subtract(1, 'day')
  const startingAt = (day: dayjs.Dayjs) => ({ FechaInicio: day.format('YYYY-MM-DDT06:17:00') })
  expect(startTextOf(startingAt(dayjs()))).toBe('06:17')
  expect(startTextOf(startingAt(yesterday))).toBe(`${yesterday.format('DD/MM')} 06:17`)
  expect(startTextOf()).toBe('')
})

it('sorts names by their character codes', () => {
  // The first letters have the codes 66 (B), 90 (Z), 97 (a) and 193 (Á), so capitals come before
  // small letters and accented ones last.
  const entries = entriesOf(['Álvaro', 'ana', 'Zoe', 'Bea'].map((name, Id) => loaded(Id, packing, name)))
  expect(
    sortEntries(entries, 'Trabajador.Sujeto.NombreCompleto').map(
      entry => entry.Trabajador.Sujeto.NombreCompleto,
    ),
  ).toEqual(['Bea', 'Zoe', 'ana', 'Álvaro'])
})
