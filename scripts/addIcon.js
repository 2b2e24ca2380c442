// `npm run icon -- NAME...` copies Material Symbols into the app.
import { readFileSync, writeFileSync } from 'node:fs'
import { optimize } from 'svgo'

// Icons are 960 units wide: no screen shows the decimals, which are half of what the start loads of them.
const inWholeUnits = {
  name: 'convertPathData',
  params: { floatPrecision: 0, makeArcs: false, straightCurves: false, convertToQ: false },
}

for (const name of process.argv.slice(2)) {
  const symbol = readFileSync(`node_modules/@material-symbols/svg-600/rounded/${name}.svg`, 'utf8')
  writeFileSync(`src/static/icons/${name}.svg`, optimize(symbol, { plugins: [inWholeUnits] }).data)
}
