/*
 * Turns a press into one step or a run of them. `hold` belongs to the start of the press and `tap`
 * to the click that ends it, which steps only if the timer has not.
 */
import { onScopeDispose } from 'vue'

const FIRST_MS = 450
const SLOWEST_MS = 200
const FASTEST_MS = 40

/** Steps once for a tap, and ever faster while the button is held. */
export function useRepeatWhileHeld(step: (amount: number) => void) {
  let timer: ReturnType<typeof setTimeout> | undefined
  let hasRepeated = false

  function repeat(amount: number, pause: number) {
    hasRepeated = true
    step(amount)
    // The waits shrink by a tenth, 200, 180, 162 and so on, down to 40 ms.
    timer = setTimeout(repeat, pause, amount, Math.max(FASTEST_MS, pause * 0.9))
  }

  function release() {
    clearTimeout(timer)
    removeEventListener('pointerup', release, true)
    removeEventListener('pointercancel', release, true)
  }
  onScopeDispose(release)

  return {
    hold(amount: number) {
      release()
      hasRepeated = false
      timer = setTimeout(repeat, FIRST_MS, amount, SLOWEST_MS)
      addEventListener('pointerup', release, true)
      addEventListener('pointercancel', release, true)
    },
    tap(amount: number) {
      if (!hasRepeated) step(amount)
      hasRepeated = false
    },
  }
}
