import { parseArgs } from 'node:util'
import { VERSION_NUEVA } from './areas/shell/seeds/versiones'
import { listen } from './listen'
import { createDemoErp } from './server'

const { values } = parseArgs({
  options: { app: { type: 'string' }, large: { type: 'boolean' }, update: { type: 'boolean' } },
})
const erp = createDemoErp(values.large ? 'large' : 'demo')
if (values.update) erp.datos.versiones.push(VERSION_NUEVA)

const { url } = await listen(erp, {
  port: Number(process.env.PORT ?? 8080),
  host: process.env.HOST,
  appFolder: values.app,
})

console.log(`\n${values.app ? 'Tillora' : 'The stand-in ERP'} is at ${url}`)
if (values.app) console.log(`With pretend devices, to try NFC cards and tags: ${url}/?pretend`)
console.log()
for (const { Codigo, Clave, Tarjeta, Procesos } of erp.datos.usuarios)
  console.log(
    `  User ${Codigo}, password ${Clave}, card ${Tarjeta}: ${Procesos ? 'few rights' : 'may open everything'}`,
  )
console.log()
