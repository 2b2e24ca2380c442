/*
 * Checks which queue entries `lastDumpIn` takes as a pallet's latest dump, and when it takes none.
 */
import type { ColaVolcado } from '@tillora/common/traceability/volcado'
import { expect, test } from 'vitest'
import { lastDumpIn } from './lastDump'

const cola = [
  [1, 7, 10],
  [5, 7, 6],
  [4, 7, 20],
  [3, 8, 6],
  [2, 7, -4],
].map(([Id, IdUnidadLogistica, CantidadEnvases]) => ({
  Id,
  IdUnidadLogistica,
  CantidadEnvases,
})) as ColaVolcado[]

// Newest first, pallet 7 adds up to 6, 26 and 36, so 20 finds nothing although entry 4 holds it.
test.each([
  ['one entry', 7, 6, [5]],
  ['an entry for each stock line', 7, 26, [5, 4]],
  ['containers that do not add up', 7, 20, []],
  ['a pallet that is not listed', 9, 6, []],
])('the last dump of a pallet: %s', (_, idUnidad, envases, ids) => {
  expect(lastDumpIn(cola, { idUnidad, envases }).map(({ Id }) => Id)).toEqual(ids)
})
