/*
 * Serves a virtual module whose content depends on where it ends up. In a build, `load` hands out
 * just a placeholder, because the names in use are known only once the chunks are made.
 * `renderChunk` then gathers the quoted names from its chunk and from those imported with it,
 * reads the locale and icon folders, and puts the matching entries in as JSON. Outside a build the
 * whole Spanish catalogue is served, without icons.
 */
import { readdirSync, readFileSync } from 'node:fs'
import { basename, join, resolve } from 'node:path'
import { normalizePath, type Plugin } from 'vite'
import { assembleCatalogue, type Messages } from '../src/js/i18n/catalogue.ts'

const MODULE = 'virtual:texts-and-icons/'
const PLACEHOLDER = '__TEXTS_AND_ICONS__'
const LOCALES = 'src/static/locales'
const ICONS = 'src/static/icons'
const OWN_CODE = normalizePath(resolve('src')) + '/'
/**
 * The quotes are looked at but not taken, so `'menu.title'` yields `menu.title`. A key has to
 * stand whole between quotes: one joined from parts at run time is not found.
 */
const QUOTED_NAME = /(?<=['"`])[\w.-]+(?=['"`])/g

/** Without a bundle nothing is known about who names what. */
const UNBUNDLED = `
  import { assembleCatalogue } from '@/js/i18n/catalogue'
  import spanish from '@/js/i18n/es-ES'
  export default { texts: { 'es-ES': assembleCatalogue(spanish) }, icons: {} }`

const readFolder = (folder: string) =>
  readdirSync(folder).map(file => [file, readFileSync(join(folder, file), 'utf8')] as const)

/**
 * Walks down nested groups with the path so far as `prefix`. With the key `a.b`, `{ a: { b: 'x',
 * c: 'y' } }` becomes `{ a: { b: 'x' } }`.
 */
function pick(messages: Messages, keys: Set<string>, prefix = ''): Messages {
  const picked: Messages = {}
  for (const [name, value] of Object.entries(messages)) {
    const kept =
      typeof value === 'string' ? keys.has(prefix + name) && value : pick(value, keys, `${prefix}${name}.`)
    // A non-empty string has its indexes as keys, so one test serves texts and groups alike, and a
    // group with nothing picked is left out.
    if (kept && Object.keys(kept).length) picked[name] = kept
  }
  return picked
}

function textsOf(language: string, keys: Set<string>) {
  const files = readFolder(join(LOCALES, language)).map(([file, json]) => [file, JSON.parse(json)])
  return pick(assembleCatalogue(Object.fromEntries(files)), keys)
}

const textsAndIconsOf = (names: Set<string>) => ({
  texts: Object.fromEntries(readdirSync(LOCALES).map(language => [language, textsOf(language, names)])),
  icons: Object.fromEntries(
    readFolder(ICONS)
      .map(([file, svg]) => [basename(file, '.svg'), svg] as const)
      .filter(([name]) => names.has(name)),
  ),
})

/**
 * `virtual:texts-and-icons/VIEW` holds the texts and icons that its importer names, or anything that loads with
 * it. So the sign-in and the main view bring their own, and wait for no area's.
 */
export const textsAndIcons = (): Plugin => ({
  name: 'texts-and-icons',
  resolveId: id => (id.startsWith(MODULE) ? `\0${id}` : null),
  load(id) {
    if (!id.startsWith(`\0${MODULE}`)) return
    return this.environment.mode === 'build' ? `export default ${PLACEHOLDER}` : UNBUNDLED
  },
  renderChunk(code, chunk, _, { chunks }) {
    if (!code.includes(PLACEHOLDER)) return
    // A set also visits what is added during the loop. So this follows imports of imports, and
    // takes each chunk once even if they import each other.
    const together = new Set([chunk])
    for (const { imports } of together)
      for (const file of imports) if (chunks[file] && !chunks[file].isEntry) together.add(chunks[file])

    const names = [...together]
      .flatMap(({ modules }) => Object.entries(modules))
      .flatMap(([id, { code }]) => (id.startsWith(OWN_CODE) && code?.match(QUOTED_NAME)) || [])
    // The replacement is a function because a `$&` or `$1` in a text would otherwise be read as a
    // pattern.
    return code.replaceAll(PLACEHOLDER, () => JSON.stringify(textsAndIconsOf(new Set(names))))
  },
})
