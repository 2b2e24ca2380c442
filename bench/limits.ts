/*
 * Turns measurements into rows, each holding a value against a yardstick and the highest ratio
 * allowed. MEASURES maps the names given on the command line to functions that take the lab and
 * the number of runs. Openings and starts are held against the bare page, photos against the same
 * contracts without them, a scan against a frame, round trips against one reply, and the shift
 * against its own beginning. Where two subjects are compared, they are measured alternately and
 * their medians taken.
 */
import type { Lab } from './lab'
import { openPage } from './measures/openPage'
import { farmersPage, synchronisation } from './measures/photos'
import { REPLY_MS, roundTrips } from './measures/roundTrips'
import { scan } from './measures/scan'
import { shift } from './measures/shift'
import { startOfApp, startOfBarePage } from './measures/start'
import { screens, type Screen } from './screen'
import { taps } from './taps'

export interface Row {
  name: string
  unit: string
  value: number
  /** What the value is held against. */
  against: [name: string, value: number]
  /** The highest ratio of the two. */
  limit: number
}

const FRAME_MS = 1000 / 60

/**
 * Sorts a copy. Of 9 values both indexes are 4, the middle one; of 4 values they are 1 and 2,
 * whose mean is taken. An empty list gives NaN.
 */
function median(values: number[]) {
  const sorted = values.toSorted((a, b) => a - b)
  return (sorted[(sorted.length - 1) >> 1]! + sorted[sorted.length >> 1]!) / 2
}

/**
 * Each figure has its own median, so time and heap may stem from different runs. The keys come
 * from the first run, so there must be one.
 */
const medians = <Figures extends Record<string, number>>(runs: Figures[]) =>
  Object.fromEntries(Object.keys(runs[0]!).map(key => [key, median(runs.map(run => run[key]!))])) as Figures

/** In turns, so that whatever else the machine does weighs on both alike. */
async function inTurns<One extends Record<string, number>, Other extends Record<string, number>>(
  runs: number,
  measureOne: () => Promise<One>,
  measureOther: () => Promise<Other>,
) {
  const [ones, others] = [[] as One[], [] as Other[]]
  for (let run = 0; run < runs; run++) {
    // One after the other and never at once, or the two would slow each other down.
    ones.push(await measureOne())
    others.push(await measureOther())
  }
  return [medians(ones), medians(others)] as const
}

/**
 * The bare page is measured afresh for each measure, so its figures date from the same minutes as
 * the app's.
 */
async function besideBarePage<Figures extends Record<string, number>>(
  { onTablet }: Lab,
  runs: number,
  measure: Parameters<typeof onTablet<Figures>>[1],
) {
  const [bare, app] = await inTurns(
    runs,
    () => onTablet('bare', startOfBarePage),
    () => onTablet('app', measure),
  )
  return { bare, app }
}

const row = (name: string, unit: string, value: number, against: Row['against'], limit: number): Row => ({
  name,
  unit,
  value,
  against,
  limit,
})

/**
 * A measure may leave the runs aside, as the round trips and the shift do.
 */
type Measure = (lab: Lab, runs: number) => Promise<Row[]>

const opening =
  (screen: Screen): Measure =>
  async (lab, runs) => {
    // With a limit of 1 the last tap may take as long as the bare page needs to start: 900 ms
    // against 1000 gives 0.9 and holds.
    const { app, bare } = await besideBarePage(lab, runs, tablet => openPage(tablet, screen))
    const name = `tap until "${screen.taps.at(-1)}" shows its data`
    return [row(name, 'ms', app.time, ['bare start', bare.time], screen.limit)]
  }

/** What the photos of 40 contracts add. */
const withPhotos =
  (name: string, measure: typeof farmersPage): Measure =>
  async ({ onTablet }, runs) => {
    // Both sides get the same 40 contracts, so the photos are the only difference.
    const [without, withFive] = await inTurns(
      runs,
      () => onTablet('app', measure(0)),
      () => onTablet('app', measure(5)),
    )
    return [
      row(`${name}, 40 contracts of 5 photos`, 'ms', withFive.time, ['without photos', without.time], 1.5),
    ]
  }

/**
 * The order here is the order of a run without names. A screen's file is added under its own name,
 * and a later entry replaces an earlier one of the same name.
 */
export const MEASURES: Record<string, Measure> = {
  async start(lab, runs) {
    const { app, bare } = await besideBarePage(lab, runs, startOfApp)
    return [
      row('start until the sign-in form takes a key', 'ms', app.time, ['bare page', bare.time], 0.75),
      row('compressed script until then', 'kB', app.script, ['bare page', bare.script], 1.3),
      row('blocking time during the start', 'ms', app.blocking, ['bare page', bare.blocking], 0.4),
      row('heap after the start', 'kB', app.heap, ['bare page', bare.heap], 1.5),
    ]
  },

  ...Object.fromEntries(Object.entries(screens).map(([name, screen]) => [name, opening(screen)])),

  farmersWithPhotos: withPhotos('tap until the farmers are read', farmersPage),
  synchronisation: withPhotos('synchronisation of one change', synchronisation),

  // Each run gives the 95th of its 100 delays, and the row shows the median of those. Three frames
  // of 16.7 ms allow 50 ms.
  async scan({ onTablet }, runs) {
    const results = []
    for (let run = 0; run < runs; run++) results.push(await onTablet('app', scan))
    const { time } = medians(results)
    return [row("scanner's Enter until its request leaves, 95 of 100", 'ms', time, ['frame', FRAME_MS], 3)]
  },

  // With replies of 1000 ms the limit is 4500 ms: four replies in succession leave 500 ms for all
  // else, and a fifth breaks it.
  async roundTrips({ onTablet }) {
    const rows = []
    for (const [name, tap] of Object.entries(taps)) {
      const { time } = await onTablet('app', tablet => roundTrips(tablet, tap))
      rows.push(row(`${name}, at a slow ERP`, 'ms', time, ['reply', REPLY_MS], 4.5))
    }
    return rows
  },

  // The page is its own yardstick: heap and nodes at the end may be a tenth above those after the
  // first pallet and round of visits.
  async shift({ onTablet }) {
    const app = await onTablet('app', shift)
    const after = 'after 200 pallets and 5 visits of every page'
    return [
      row(`heap ${after}`, 'kB', app.heap, ['first ones', app.firstHeap], 1.1),
      row(`DOM nodes ${after}`, '', app.nodes, ['first ones', app.firstNodes], 1.1),
    ]
  },
}
