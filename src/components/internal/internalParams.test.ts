/*
 * Checks the grouping of a hand-made sample, with its titles, counts and order, and the search
 * over the real parameter list.
 */
import { expect, it } from 'vitest'
import { groupParams, isParamVisible, listParams, type InternalParam } from './internalParams'

const param = (paramKey: string, source: 0 | 1, requiredModuleIds: number[], requiredProcessIds: number[]) =>
  ({ paramKey, source, loadingRules: { requiredModuleIds, requiredProcessIds } }) as InternalParam

const SAMPLE = [param('a', 1, [], [6624]), param('b', 0, [7540, 7529], [6624, 6619]), param('c', 0, [1], [])]

// Under module and process, b stands in two groups, and what has no ids falls under Otro, which
// comes last although it sorts before Paletizado. Module 1 gets an empty name, so its title is
// just the count.
it.each([
  ['source', ['ERP (2): bc', 'WS (1): a']],
  ['module', [' (1): c', 'Control de Producción (1): b', 'Paletizado (1): b', 'Otro (1): a']],
  ['process', ['Marcajes masivos (1): b', 'Volcado (2): ab', 'Otro (1): c']],
] as const)('groups by %s', (grouping, expected) =>
  expect(
    groupParams(SAMPLE, grouping).map(
      ({ title, params }) => `${title}: ${params.map(p => p.paramKey).join('')}`,
    ),
  ).toEqual(expected),
)

it('finds a parameter by name, description or entity, taken literally, and not by its use case', () => {
  const found = (term: string) => listParams().filter(param => isParamVisible(param, term)).length > 0
  expect(['barrainformativa', 'prevalece', 'almacen.ubicacionjson', 'TRAUT900', '.*'].map(found)).toEqual([
    true,
    true,
    true,
    false,
    false,
  ])
})
