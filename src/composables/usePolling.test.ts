/*
 * Counts how often `usePolling` refreshes as fake time passes. `poll` starts it in a scope of its
 * own, and `within` gives the refreshes of one stretch of time. `cover`, `show` and `call` each
 * begin something that holds the polling up and return the function that ends it, so one table can
 * drive them all.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { effectScope, nextTick, ref } from 'vue'
import { openPreloader } from '@/js/common/feedback/BKNotificationSupport'
import { useErpCall } from './useErpCall'
import { usePolling } from './usePolling'

const isActive = ref(true)
vi.mock('@/js/common/pageStack', () => ({
  // `vi.mock` is hoisted above the declaration of `isActive`; this works because the ref is read
  // only when `usePage` is called.
  usePage: () => ({ isActive }),
  watchPageInFront: () => () => true,
}))

function poll() {
  const [refresh, interval, screen] = [vi.fn(), ref(1000), effectScope()]
  screen.run(() => usePolling(refresh, interval))

  /** How many refreshes this much time brings. */
  async function within(ms: number) {
    // Lets the watcher replace its timer after a change of interval, before any time passes.
    await nextTick()
    refresh.mockClear()
    await vi.advanceTimersByTimeAsync(ms)
    return refresh.mock.calls.length
  }
  return { within, interval, screen }
}

function cover() {
  isActive.value = false
  return () => (isActive.value = true)
}
function show(className: string) {
  const element = document.body.appendChild(Object.assign(document.createElement('div'), { className }))
  return () => element.remove()
}
function call() {
  let reply = () => {}
  // Without a preloader, as its dialog would be a reason to skip by itself and hide whether the
  // open call is one.
  void useErpCall().read(() => new Promise<void>(resolve => (reply = resolve)), { preloader: false })
  return reply
}

beforeEach(() => void vi.useFakeTimers())
// Most tests leave their scope running, so its interval has to be cleared here.
afterEach(() => void vi.clearAllTimers())

it('follows its interval, rests at 0 and ends with its screen', async () => {
  const { within, interval, screen } = poll()
  expect(await within(3000)).toBe(3)
  interval.value = 0
  expect(await within(3000)).toBe(0)
  interval.value = 500
  expect(await within(3000)).toBe(6)
  screen.stop()
  expect(await within(3000)).toBe(0)
})

it.each<[string, () => () => unknown]>([
  ['the page is covered', cover],
  ['a dialog shows', () => openPreloader()],
  ['a popup is open', () => show('popup modal-in')],
  ['a card is dragged', () => show('sortable-chosen')],
  ['a call is under way', call],
])('skips while %s, and goes on afterwards', async (_, begin) => {
  const { within } = poll()
  const end = begin()
  expect(await within(3000)).toBe(0)
  end()
  expect(await within(1000)).toBe(1)
})

it('is not held up for ever by a call that hangs', async () => {
  const { within } = poll()
  const reply = call()
  expect(await within(59_000)).toBe(0)
  // The open call stops counting somewhere between 59 and 61 seconds, although it is still
  // unanswered.
  expect(await within(2000)).toBeGreaterThan(0)
  reply()
})
