/*
 * Checks how `whoNeedsIt` splits the workers of a clocking into those who still need it and those
 * who are on it already. Each case writes the present situation as a short text, which
 * `situaciones` turns into rows, and compares the codes of both groups.
 */
import type { Trabajador } from '@tillora/common/sujetos'
import { expect, it } from 'vitest'
import type { Situacion } from './situacion'
import { whoNeedsIt } from './whoNeedsIt'

/**
 * The position is the Id. Lines must not come first, since `isOn` takes a line Id of 0 for no
 * line.
 */
const IDS = ['ana', 'eva', 'ian', 'packing', 'resting', 'PRE', 'L1', 'L2']
const named = (name: string) => ({ Id: IDS.indexOf(name), Codigo: name, Nombre: name })
const workerOf = (name: string) => named(name) as Partial<Trabajador> as Trabajador
const workers = ['ana', 'eva'].map(workerOf)

/** "ana packing L1, eva": Eva is listed, and on nothing. */
const situaciones = (text: string) =>
  text.split(', ').map((row): Situacion => {
    const [worker, activity, line] = row.split(' ')
    return {
      Trabajador: workerOf(worker!),
      ActividadProduccion: activity ? named(activity) : null,
      LineaProduccion: line ? named(line) : null,
      FechaInicio: activity && '2027-01-15T06:00:00',
    }
  })

// After the title: who is on what now, who needs the clocking, who is on it. In the last case
// neither worker has a row, so both count.
it.each([
  ['all are on something else', 'ana resting, eva resting', 'ana, eva', ''],
  ['one is on it already', 'ana packing L1, eva resting', 'eva', 'ana'],
  ['one is on it beside something else', 'ana PRE, ana packing L1, eva resting', 'eva', 'ana'],
  ['one is on it on another line', 'ana packing L2, eva packing L1', 'ana', 'eva'],
  ['one has clocked out', 'eva resting', 'eva', ''],
  ['all have clocked out', 'ian packing L1', 'ana, eva', ''],
])('packing on L1, when %s', (_, now, ...expected) => {
  const beginning = { actividad: named('packing'), linea: named('L1') }
  const { needed, onIt } = whoNeedsIt(situaciones(now), workers, beginning)
  expect([needed, onIt].map(some => some.map(({ Codigo }) => Codigo).join(', '))).toEqual(expected)
})

it('goes by what they were on at that time, and without an activity is for all', () => {
  const atThatTime = situaciones('ana resting')
  const now = situaciones('ana packing L1').map(row => ({ ...row, atThatTime }))
  const countFor = (actividad?: ReturnType<typeof named>) =>
    whoNeedsIt(now, workers, { actividad }).needed.length
  // Ana was resting at that time, so packing counts her and resting does not. Eva has no row and
  // is left out throughout.
  expect([countFor(named('packing')), countFor(named('resting')), countFor()]).toEqual([1, 0, 1])
})
