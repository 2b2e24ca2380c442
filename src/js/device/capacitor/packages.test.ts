/*
 * Writes blobs through files.write to a disk in memory and compares the joined pieces with the
 * source.
 */
import { randomBytes } from 'node:crypto'
import { expect, it, vi } from 'vitest'
import { files } from './packages'

type Piece = { path: string; data: string }

const disk = vi.hoisted(() => new Map<string, Buffer[]>())

vi.mock('@capacitor/filesystem', () => ({
  Directory: {},
  Filesystem: {
    writeFile: async ({ path, data }: Piece) => disk.set(path, [Buffer.from(data, 'base64')]),
    appendFile: async ({ path, data }: Piece) => disk.get(path)!.push(Buffer.from(data, 'base64')),
  },
}))

// In pieces of 786432 bytes, 2000000 take three, the last of 427136. Exactly one piece needs no
// append, and an empty blob still replaces the file.
it.each([2_000_000, 768 * 1024, 0])('writes %i bytes in place of the earlier file', async size => {
  const bytes = randomBytes(size)
  await files.write('a.apk', new Blob([bytes]))
  expect(Buffer.concat(disk.get('packages/a.apk')!).equals(bytes)).toBe(true)
})
