// Fails on a message key that the code uses but a language lacks, or that only some languages have.
import { readdirSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import { assembleCatalogue, type Messages } from '@/js/i18n/catalogue'

const LOCALES = 'src/static/locales'
const read = (...path: string[]) => readFileSync(join(...path), 'utf8')

const keysOf = (messages: Messages): string[] =>
  Object.entries(messages).flatMap(([name, value]) =>
    typeof value === 'string' ? [name] : keysOf(value).map(key => `${name}.${key}`),
  )

const catalogues = readdirSync(LOCALES).map(language => {
  const files = readdirSync(join(LOCALES, language)).map(file => [
    file,
    JSON.parse(read(LOCALES, language, file)),
  ])
  return { language, keys: new Set(keysOf(assembleCatalogue(Object.fromEntries(files)))) }
})

const wanted = new Set(catalogues.flatMap(({ keys }) => [...keys]))
const topLevel = [...new Set([...wanted].map(key => key.split('.')[0]))].join('|')
// The argument of `t`, and any text that starts like a key: keys also travel in tables and conditions.
const usedKey = new RegExp(`(?<=\\bt\\(\\s*')[\\w.]+(?=')|(?<=')(?:${topLevel})(?:\\.\\w+)+(?=')`, 'g')

for (const file of readdirSync('src', { recursive: true, encoding: 'utf8' }))
  if (/(?<!\.test)\.(ts|vue)$/.test(file))
    for (const key of read('src', file).match(usedKey) ?? []) wanted.add(key)

const missing = catalogues.flatMap(({ language, keys }) =>
  [...wanted].filter(key => !keys.has(key)).map(key => `${language} lacks ${key}`),
)
console.log(missing.join('\n') || `${wanted.size} texts in ${catalogues.length} languages`)
process.exitCode = missing.length ? 1 : 0
