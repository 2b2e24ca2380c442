// npm run bench -- [start] [a file's name in screens] [farmersWithPhotos] [synchronisation] [scan] [roundTrips] [shift]
// [--runs 9]
// Gives medians of the runs. Round trips and the shift, which takes minutes, run once.
import { loadavg } from 'node:os'
import { parseArgs } from 'node:util'
import { buildBoth, openLab } from './lab'
import { MEASURES, type Row } from './limits'

/**
 * An option other than --runs makes parseArgs throw.
 */
const { values, positionals } = parseArgs({
  options: { runs: { type: 'string', default: '9' } },
  allowPositionals: true,
})
const runs = Number(values.runs)
const names = positionals.length ? positionals : Object.keys(MEASURES)
// The comparison is negated so that NaN, from a value such as "abc", is refused like 0.
// Object.hasOwn keeps out inherited names such as "toString".
if (!(runs >= 1) || !names.every(name => Object.hasOwn(MEASURES, name))) {
  console.error(`Usage: npm run bench -- [${Object.keys(MEASURES).join('] [')}] [--runs 9]`)
  // Leaves before the slow builds, with a code distinct from the 1 of a missed limit.
  process.exit(2)
}

const ratioOf = ({ value, against }: Row) => value / against[1]
/**
 * A ratio equal to its limit still holds: 1500 against 1000 passes at 1.5.
 */
const holds = (row: Row) => ratioOf(row) <= row.limit

function printTable(rows: Row[]) {
  const lines = [
    ['measure', 'app', 'against', 'ratio', 'limit', ''],
    ...rows.map(row => [
      row.name,
      `${row.value.toFixed(0)} ${row.unit}`,
      `${row.against[0]} ${row.against[1].toFixed(0)} ${row.unit}`,
      ratioOf(row).toFixed(2),
      `${row.limit}`,
      holds(row) ? 'ok' : 'MISSED',
    ]),
  ]
  // The heading counts too, so a column is never narrower than its title.
  const widthOf = (column: number) => Math.max(...lines.map(cells => cells[column]!.length))
  for (const cells of lines) console.log(cells.map((cell, column) => cell.padEnd(widthOf(column))).join('  '))
}

await buildBoth()
const lab = await openLab()
for (const name of names) {
  // The average of the last minute; a high one warns that other work may have swayed the figures.
  console.log(`\nMeasuring "${name}"; the machine's load is ${loadavg()[0]!.toFixed(1)}`)
  const rows = await MEASURES[name]!(lab, runs)
  printTable(rows)
  // Setting the code instead of exiting lets the remaining measures run and the browser close.
  if (!rows.every(holds)) process.exitCode = 1
}
await lab.close()
