// `npm run icon -- NAME...` copies Material Symbols into the app.
import { copyFileSync } from 'node:fs'

for (const name of process.argv.slice(2))
  copyFileSync(`node_modules/@material-symbols/svg-600/rounded/${name}.svg`, `src/static/icons/${name}.svg`)
