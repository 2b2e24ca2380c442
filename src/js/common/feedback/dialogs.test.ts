/*
 * Follows one tap through `shieldLateTap`, which shields the tapped place only while the tap is
 * less than 2000 ms old.
 */
import { expect, it, vi } from 'vitest'
import { shieldedPlace, shieldLateTap, tapsAreShielded } from './dialogs'

it('keeps a late second tap off its place alone, unless a reading has opened what lies there', () => {
  vi.useFakeTimers()
  shieldLateTap()
  // Before any tap its time is -Infinity, so it counts as long past.
  expect(shieldedPlace.value).toBeUndefined()

  dispatchEvent(new MouseEvent('pointerdown', { clientX: 40, clientY: 90 }))
  vi.advanceTimersByTime(1900) // The reply was slow.
  shieldLateTap()
  expect(shieldedPlace.value).toContain('40px 90px')
  expect(tapsAreShielded.value).toBe(false)

  // The tap is now 1900 + 600 = 2500 ms old, and the first shield has run out after its 600.
  vi.advanceTimersByTime(600)
  shieldLateTap()
  expect(shieldedPlace.value).toBeUndefined()
})
