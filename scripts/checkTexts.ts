// Fails on a message key that is used but missing, missing in one language, repeated or out of order.
// With --sort it puts the keys in order.
import { readdirSync, readFileSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import type { Messages } from '@/js/i18n/catalogue'

const LOCALES = 'src/static/locales'
const problems: string[] = []

const keysOf = (messages: Messages): string[] =>
  Object.entries(messages).flatMap(([name, value]) =>
    typeof value === 'string' ? [name] : keysOf(value).map(key => `${name}.${key}`),
  )

const sorted = (messages: Messages): Messages =>
  Object.fromEntries(
    Object.entries(messages)
      .sort(([a], [b]) => (a < b ? -1 : 1))
      .map(([name, value]) => [name, typeof value === 'string' ? value : sorted(value)]),
  )

const countNames = (json: string) =>
  json.match(/"(?:[^"\\]|\\.)*"\s*:?/g)?.filter(s => s.endsWith(':')).length

function readKeys(file: string) {
  const text = readFileSync(file, 'utf8')
  const messages: Messages = JSON.parse(text)
  const inOrder = `${JSON.stringify(sorted(messages), null, 2)}\n`
  // Parsing keeps only the last of two equal names.
  if (countNames(text) !== countNames(inOrder)) problems.push(`${file} repeats a key`)
  else if (text !== inOrder && process.argv.includes('--sort')) writeFileSync(file, inOrder)
  else if (text !== inOrder) problems.push(`${file} is not sorted: npm run format`)
  return keysOf(messages)
}

function readCatalogue(language: string) {
  const fileOf = new Map<string, string>()
  for (const file of readdirSync(join(LOCALES, language)))
    for (const key of readKeys(join(LOCALES, language, file))) {
      if (fileOf.has(key)) problems.push(`${language} has ${key} in ${fileOf.get(key)} and in ${file}`)
      fileOf.set(key, file)
    }
  for (const key of fileOf.keys())
    for (const { index } of key.matchAll(/\./g))
      if (fileOf.has(key.slice(0, index))) problems.push(`${language} has a text in place of ${key}'s group`)
  return { language, keys: new Set(fileOf.keys()) }
}

const catalogues = readdirSync(LOCALES).map(readCatalogue)
const wanted = new Set(catalogues.flatMap(({ keys }) => [...keys]))
const topLevel = [...new Set([...wanted].map(key => key.split('.')[0]))].join('|')
// The argument of `t`, and any text that starts like a key: keys also travel in tables and conditions.
const usedKey = new RegExp(`(?<=\\bt\\(\\s*')[\\w.]+(?=')|(?<=')(?:${topLevel})(?:\\.\\w+)+(?=')`, 'g')

for (const file of readdirSync('src', { recursive: true, encoding: 'utf8' }))
  if (/(?<!\.test)\.(ts|vue)$/.test(file))
    for (const key of readFileSync(join('src', file), 'utf8').match(usedKey) ?? []) wanted.add(key)

for (const { language, keys } of catalogues)
  for (const key of wanted) if (!keys.has(key)) problems.push(`${language} lacks ${key}`)

console.log(problems.join('\n') || `${wanted.size} texts in ${catalogues.length} languages`)
process.exitCode = problems.length ? 1 : 0
