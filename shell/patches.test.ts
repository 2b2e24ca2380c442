import { expect, it } from 'vitest'
import { patched, versionCodeOf } from './patches.ts'

it('numbers a later version higher, and refuses one that it cannot number', () => {
  expect(['3.0.32', '3.0.999', '3.1.0'].map(versionCodeOf)).toEqual([3_000_032, 3_000_999, 3_001_000])
  for (const version of ['3.1', '3.0.1000', '3.1.0-beta']) expect(() => versionCodeOf(version)).toThrow()
})

it('applies a patch only where its text stands exactly once', () => {
  expect(patched('a b', ['file', 'b', '$&c'])).toBe('a $&c')
  for (const text of ['a', 'b b'])
    expect(() => patched(text, ['file', 'b', 'c'])).toThrow('no longer applies')
})
