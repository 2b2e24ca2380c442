/*
 * Drives the notification calls under fake timers and reads the shared dialog queue and toast list
 * that they fill. `pressBack` is `answerDialog` without a button, which is how the back key
 * answers. Both lists live at module level, so what one test leaves open would show up in the
 * next.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { BkDialog, BkNotification, PreloaderQX } from './BKNotificationSupport'
import { confirm } from './confirm'
import { answerDialog as pressBack, shownDialog } from './dialogs'
import { shownToasts } from './toasts'

const toasts = () => shownToasts.value.map(({ text }) => text)

beforeEach(() => void vi.useFakeTimers())
afterEach(() => {
  // Dialogs go first: answering a preloader may open a toast, which the timers below then close as
  // well.
  while (pressBack());
  vi.runAllTimers()
})

it.each([
  [() => BkDialog.Preloader(true), []],
  [() => BkDialog.Preloader(true, 'Guardando', true), ['Proceso cancelado.']],
  [() => PreloaderQX(true, false), ['No es posible cancelar el proceso.']],
  [() => PreloaderQX(true, true, null, 'Dejado'), ['Dejado']],
])('back takes a preloader away, and its late closing spares the next alert (%#)', (open, told) => {
  open()
  pressBack()
  expect(toasts()).toEqual(told)

  BkNotification.Alert('Sin leer')
  // Both switches still hold their closers after the back key. A closer filters the queue by the
  // id of its own dialog, so here it finds nothing and the alert stays.
  BkDialog.Preloader(false)
  PreloaderQX(false)
  expect(shownDialog.value?.text).toBe('Sin leer')
})

it('gives each of many toasts its full time', () => {
  for (const caja of ['1', '2', '3', '4', '5']) BkNotification.Toast(caja)
  vi.advanceTimersByTime(3999)
  // Four show at once for 2000 ms. "5" gets its place and its timer only then, and goes at 4000.
  expect(toasts()).toEqual(['5'])
  vi.advanceTimersByTime(1)
  expect(toasts()).toEqual([])
})

it('shows a failure before the successes that still wait, and after earlier failures', () => {
  for (let caja = 1; caja <= 30; caja++) BkNotification.Toast(`${caja}`)
  BkNotification.Failure('Falta el palé')
  BkNotification.Failure('Falta la caja')
  vi.advanceTimersByTime(2000)
  // A failure goes in at index 4 at the earliest, behind the four that show, and the second one at
  // 5. "5" and "6" take the two places left.
  expect(toasts()).toEqual(['Falta el palé', 'Falta la caja', '5', '6'])
})

it('shows a failure until its reason can have been read', () => {
  const reason = 'No se han registrado los movimientos: El palé 47513 está bloqueado'
  BkNotification.Failure(reason)
  BkNotification.Failure('Falta el palé')
  vi.advanceTimersByTime(2000)
  // 66 characters give 66 × 60 = 3960 ms; the 13 of the other failure fall under the minimum of
  // 2000.
  expect(toasts()).toEqual([reason])
  vi.advanceTimersByTime(2000)
  expect(toasts()).toEqual([])
})

it('takes back for a no', async () => {
  const answer = confirm({ text: '¿Eliminar?' })
  pressBack()
  // Back resolves the question with undefined, and only button index 1 is a yes.
  expect(await answer).toBe(false)
})
