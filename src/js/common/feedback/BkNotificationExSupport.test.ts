/*
 * Checks the wording of ages, and how `showToast` turns its parameters into an icon, a list of
 * classes and a closing time. The results are read from the toast list that `openToast` fills, not
 * from anything drawn.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { showToast, timeAgo, type ShowToastParameters } from './BkNotificationExSupport'
import { closeToast, shownToasts } from './toasts'

beforeEach(() => void vi.useFakeTimers())
// A toast with time 0 never gets a timer, so running the clock would not clear it for the next
// test.
afterEach(() => shownToasts.value.forEach(({ id }) => closeToast(id)))

// Ages round down within their unit: 7 199 999 ms is 1 ms short of two hours and still reads 1 h.
it.each([
  [4999, 'ahora'],
  [5000, 'hace 5 seg.'],
  [59_999, 'hace 59 seg.'],
  [60_000, 'hace 1 min.'],
  [3_600_000, 'hace 1 h.'],
  [7_199_999, 'hace 1 h.'],
])('an age of %i ms reads "%s"', (ms, text) => expect(timeAgo(ms)).toBe(text))

// Type `primary` has no icon of its own, a centred toast gets no horizontal class, and a given
// `icon` wins over that of the type.
it.each<[ShowToastParameters, string | undefined, string]>([
  [{ typeIcon: true }, undefined, 'toast toast-bottom toast-horizontal-left alert-qv alert-qv-primary'],
  [
    { type: 'warning', typeIcon: true, position: 'center' },
    'warning-fill',
    'toast toast-center alert-qv alert-qv-warning',
  ],
  [
    {
      type: 'danger',
      typeIcon: true,
      icon: 'print',
      position: 'top',
      horizontalPosition: 'right',
      cssClass: 'own',
    },
    'print',
    'toast toast-top toast-horizontal-right alert-qv alert-qv-danger own',
  ],
])('%j', (parameters, icon, classes) => {
  showToast(parameters)
  expect(shownToasts.value[0]?.rich).toMatchObject({ icon, classes: classes.split(' ') })
})

it('closes after two seconds, unless it is to stay; said twice it shows once', () => {
  showToast({ text: 'Brief' })
  showToast({ text: 'Lasting', closeTimeout: 0 })
  // Removes the first "Lasting", whose joined title and text are the same, before it adds its own.
  showToast({ text: 'Lasting', closeTimeout: 0 })
  vi.advanceTimersByTime(2000)
  expect(shownToasts.value.map(({ rich }) => rich?.text)).toEqual(['Lasting'])
})
