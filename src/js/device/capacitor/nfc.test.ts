/*
 * Checks how tags from a fake NFC plugin reach the functions given to nfc.listen. The fake's
 * status decides both what getStatus tells and whether startScanning throws. nfc adds its own
 * listener once, so the later cases use the one from the first test.
 */
import { expect, it, vi } from 'vitest'
import { nfc } from './nfc'

type Listener = (event: { tag: { id?: number[] } }) => void

const fake = vi.hoisted(() => ({
  status: 'NFC_OK',
  listeners: [] as Listener[],
  /** Read before the page was loaded anew. */
  kept: [[9, 9]],
}))

vi.mock('@capgo/capacitor-nfc', () => ({
  CapacitorNfc: {
    getStatus: async () => ({ status: fake.status }),
    async addListener(_name: string, listener: Listener) {
      fake.listeners.push(listener)
      // Hands over the kept tag during connect, before listen has added its reader, so 9, 9
      // reaches nobody.
      for (const id of fake.kept.splice(0)) listener({ tag: { id } })
    },
    async startScanning() {
      if (fake.status !== 'NFC_OK') throw new Error(fake.status)
    },
  },
}))

const hold = (...id: number[]) => fake.listeners.forEach(listener => listener({ tag: { id } }))

it('gives each reader the ids held while it listens, as signed bytes', async () => {
  const [first, second] = [vi.fn(), vi.fn()]
  const stopFirst = await nfc.listen(first)
  await nfc.listen(second)
  // Bytes above 127 turn negative: 208 becomes 208 - 256 = -48, while 32 stays.
  hold(208, 147, 246, 32)
  stopFirst()
  hold(5)
  expect(await nfc.status()).toBe('ON')
  expect(first.mock.calls).toEqual([[[-48, -109, -10, 32]]])
  expect(second.mock.calls).toEqual([[[-48, -109, -10, 32]], [[5]]])
})

it.each(['NFC_DISABLED', 'NO_NFC'])('tells %s, and leaves no reader behind', async status => {
  fake.status = status
  const onTag = vi.fn()
  expect(await nfc.status()).toBe(status)
  // Scanning fails before the reader is added, so the tag held next finds none.
  await expect(nfc.listen(onTag)).rejects.toThrow(status)
  hold(1)
  expect(onTag).not.toHaveBeenCalled()
})
