import { parseArgs } from 'node:util'
import { listen } from './listen'
import { createDemoErp } from './server'

const { values } = parseArgs({ options: { app: { type: 'string' }, large: { type: 'boolean' } } })
const erp = createDemoErp(values.large ? 'large' : 'demo')
const { url } = await listen(erp, {
  port: Number(process.env.PORT ?? 8080),
  host: process.env.HOST,
  appFolder: values.app,
})

console.log(`\n${values.app ? 'Tillora' : 'The stand-in ERP'} is at ${url}\n`)
