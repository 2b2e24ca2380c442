import type { SortableEvent } from 'vue-draggable-plus'

type Drag = SortableEvent & { originalEvent?: Event }

/**
 * A swipe that begins on a card's handle scrolls: else it would put the card elsewhere, and save that. The browser
 * tells them apart: a handle with `touch-action: pan-y` is pulled sideways without a press.
 */
export const PRESS_TO_MOVE = { delay: 200, delayOnTouchOnly: true, touchStartThreshold: Infinity }

/** The system has taken the touch away, so nothing was dropped. */
export const isCancelled = ({ originalEvent }: Drag) => originalEvent?.type === 'touchcancel'

const EVENTS = ['pointermove', 'pointerup', 'pointercancel', 'touchend', 'touchcancel']

/** The drag library swallows the click of a drop. A card that is put back gives none: it would take the next one. */
const endClick = () => document.documentElement.dispatchEvent(new Event('click'))

let inHand = Promise.resolve()

/** For what replaces a list: changed under a held card, it would lose the drop and keep a dead card. */
export const cardPutDown = () => inHand

/** From the start of a drag: another finger neither moves the card nor drops it. Gives what ends that. */
export function followOneFinger({ originalEvent }: Drag) {
  if (!(originalEvent instanceof PointerEvent)) return () => {}
  const { pointerId } = originalEvent
  let isHeld = true
  let putDown = () => {}
  inHand = new Promise(resolve => (putDown = resolve))

  /** A touch event follows the pointer event of its finger. */
  function keepOff(event: Event) {
    const isOther = event instanceof PointerEvent ? event.pointerId !== pointerId : isHeld
    if (isOther) event.stopImmediatePropagation()
    else if (event.type !== 'pointermove') isHeld = false
  }
  for (const type of EVENTS) addEventListener(type, keepOff, { capture: true })
  return () => {
    putDown()
    for (const type of EVENTS) removeEventListener(type, keepOff, { capture: true })
    document.querySelector('.sortable-fallback')?.remove() // Left with its page, it would stay on every other one.
    setTimeout(endClick)
  }
}
