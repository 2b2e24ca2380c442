/*
 * Checks how base and path are joined into an address, and which paths are refused for lack of a
 * plain file name.
 */
import { expect, it } from 'vitest'
import { packageAt } from './useAppUpdate'

it.each([
  ['http://erp/ws', 'updates/app/p-3.1.apk', 'http://erp/ws/updates/app/p-3.1.apk', 'p-3.1.apk'],
  ['http://erp/', '/p.apk?from=a/b#c', 'http://erp/p.apk?from=a/b#c', 'p.apk'],
  ['', '//elsewhere/p.apk', '/elsewhere/p.apk', 'p.apk'],
])('finds the package of %j at %j', (base, path, address, fileName) => {
  expect(packageAt(base, path)).toEqual({ address, fileName })
})

// Split at `/`, the last path leaves `..\..\p.apk`, which only its backslashes give away.
it.each(['', 'updates/', 'updates/.', 'updates/..', 'a/..\\..\\p.apk'])('%j names no file', path => {
  expect(packageAt('http://erp', path)).toBeUndefined()
})
