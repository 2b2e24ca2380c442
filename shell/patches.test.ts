/*
 * Checks the version numbering and the patching on short texts, without generating a project, and
 * holds the error page for old web views against the Capacitor configuration.
 */
import { readFileSync } from 'node:fs'
import { expect, it } from 'vitest'
import config from '../capacitor.config.ts'
import { patched, versionCodeOf } from './patches.ts'

it('numbers a later version higher, and refuses one that it cannot number', () => {
  expect(['3.0.32', '3.0.999', '3.1.0'].map(versionCodeOf)).toEqual([3_000_032, 3_000_999, 3_001_000])
  for (const version of ['3.1', '3.0.1000', '3.1.0-beta']) expect(() => versionCodeOf(version)).toThrow()
})

it('applies a patch only where its text stands exactly once', () => {
  // `String.replace` would expand `$&` to the text found and give `a bc`; the replacement has to
  // go in literally.
  expect(patched('a b', ['file', 'b', '$&c'])).toBe('a $&c')
  for (const text of ['a', 'b b'])
    expect(() => patched(text, ['file', 'b', 'c'])).toThrow('no longer applies')
})

it('has a page for older web views that names the version needed, in each language', () => {
  const page = readFileSync(`public/${config.server.errorPath}`, 'utf8')
  expect(page.match(/(?<=versi[oó]n\s+)\d+/g)).toEqual(Array(3).fill(`${config.android.minWebViewVersion}`))
})
