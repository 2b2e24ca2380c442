import { dirname, relative, resolve, sep } from 'node:path'

const ROOT = resolve(import.meta.dirname, '..')

/** From the bottom up: a layer imports only itself and the layers before it. */
const LAYERS = [
  /^packages\/common/,
  /^packages\/(settings|params)/,
  /^src\/js\/(?!router)/,
  /^src\/composables/,
  /^src\/components/,
  /^src\/pages/,
  /^src\/js\/router/,
  /^src\/(App|main)\./,
]

const layerOf = path => LAYERS.findIndex(layer => layer.test(path))

/** A folder of the components; below `production`, where most live, each folder is an area of its own. */
const areaOf = path => /^src\/components\/((?:production\/)?[^/]+)/.exec(path)?.[1]

const fromRoot = path => relative(ROOT, path).replaceAll(sep, '/')

function problemOf(file, source) {
  const from = fromRoot(file)
  const to = source.startsWith('.')
    ? fromRoot(resolve(dirname(file), source))
    : source.replace(/^@\//, 'src/').replace(/^@tillora\//, 'packages/')

  if (layerOf(from) < 0) return
  if (to.startsWith('packages/demo-erp')) return 'The stand-in ERP is no part of the app.'
  if (layerOf(to) > layerOf(from)) return 'Imports go one way.'
  if (areaOf(from) && areaOf(to) && ![areaOf(from), 'common'].includes(areaOf(to)))
    return 'Areas share only what is in common.'
  if (source.startsWith('../../')) return 'Use an alias.'
}

/** A lint rule. It goes by the file that is meant, however the import spells it. */
export const importRules = {
  create(context) {
    function check({ source }) {
      const message = typeof source?.value === 'string' && problemOf(context.filename, source.value)
      if (message) context.report({ node: source, message })
    }
    return {
      ImportDeclaration: check,
      ImportExpression: check,
      ExportAllDeclaration: check,
      ExportNamedDeclaration: check,
    }
  },
}
