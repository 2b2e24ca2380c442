/*
 * Starts the demo ERP from the command line, with a built app on the same address if one is given.
 * The flags choose the data set and may add a newer version to it before the server listens. Then
 * it prints the address and the users to log in with.
 */
import { parseArgs } from 'node:util'
import { VERSION_NUEVA } from './areas/shell/seeds/versiones'
import { listen } from './listen'
import { createDemoErp } from './server'

const { values } = parseArgs({
  options: {
    app: { type: 'string' },
    large: { type: 'boolean' },
    update: { type: 'boolean' },
    /** Only tells whether the port is free, before the app is built. */
    check: { type: 'boolean' },
  },
})
const erp = createDemoErp(values.large ? 'large' : 'demo')
if (values.update) erp.datos.versiones.push(VERSION_NUEVA)

const port = Number(process.env.PORT ?? 8080)
const place = { port, host: process.env.HOST, appFolder: values.app }
/**
 * Only a port in use gets a friendly message and exit code 1; other errors are thrown on.
 */
const { url } = await listen(erp, place).catch((error: NodeJS.ErrnoException) => {
  if (error.code !== 'EADDRINUSE') throw error
  console.error(`Port ${port} is in use. Choose another one: PORT=${port + 1}`)
  process.exit(1)
})
// Getting this far means that the port could be opened, so the check ends with success.
if (values.check) process.exit()

console.log(`\n${values.app ? 'Tillora' : 'The stand-in ERP'} is at ${url}`)
if (values.app) console.log(`With pretend devices, to try NFC cards and tags: ${url}/?pretend`)
console.log()
for (const { Codigo, Clave, Tarjeta, Procesos } of erp.datos.usuarios)
  console.log(
    `  User ${Codigo}, password ${Clave}, card ${Tarjeta}: ${Procesos ? 'few rights' : 'may open everything'}`,
  )
console.log()
