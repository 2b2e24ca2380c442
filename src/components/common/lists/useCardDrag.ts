import { onUnmounted } from 'vue'
import type { SortableEvent } from 'vue-draggable-plus'
import { holdCard } from '@/js/common/heldCard'
import { scrollAtEdges } from './scrollAtEdges'

type Drag = SortableEvent & { originalEvent?: Event }

const EVENTS = ['pointermove', 'pointerup', 'pointercancel', 'touchend', 'touchcancel']

/** The drag library swallows the click of a drop. A card that is put back gives none: it would take the next one. */
const endClick = () => document.documentElement.dispatchEvent(new Event('click'))

/** Another finger neither moves the card nor drops it. Gives what ends that. */
function followOneFinger({ originalEvent, item, from }: Drag) {
  if (!(originalEvent instanceof PointerEvent)) return () => {}
  const { pointerId } = originalEvent
  const next = item.nextSibling
  let isHeld = true

  /** A touch event follows the pointer event of its finger. */
  function keepOff(event: Event) {
    const isOther = event instanceof PointerEvent ? event.pointerId !== pointerId : isHeld
    if (isOther) event.stopImmediatePropagation()
    else if (event.type !== 'pointermove') isHeld = false
    // The system has taken the touch away, so nothing was dropped.
    if (!isOther && event.type === 'touchcancel') from.insertBefore(item, next)
  }
  for (const type of EVENTS) addEventListener(type, keepOff, { capture: true })
  return () => {
    for (const type of EVENTS) removeEventListener(type, keepOff, { capture: true })
    document.querySelector('.sortable-fallback')?.remove() // Left with its page, it would stay on every other one.
    setTimeout(endClick)
  }
}

/** The library puts a last card back behind Vue's end mark, and Vue would draw whatever comes last in front of it. */
function putBackEndMark(list: HTMLElement) {
  const mark = [...list.childNodes].findLast(({ nodeType }) => nodeType === Node.TEXT_NODE)
  if (mark) list.append(mark)
}

/**
 * Options for the `VueDraggable` of a list of cards. `onMoved`: a card was dropped elsewhere. `revertOnSpill`: let go
 * beside the lists it goes back, else it stays at the last place that it was dragged across. `onPutBack`: it stands
 * where it stood.
 */
export function useCardDrag(
  onMoved?: (event: SortableEvent) => void,
  { revertOnSpill = false, onPutBack }: { revertOnSpill?: boolean; onPutBack?: (event: Drag) => void } = {},
) {
  let stops: (() => void)[] = []
  function letGo() {
    for (const stop of stops) stop()
    stops = []
  }
  onUnmounted(letGo)

  return {
    // A swipe that begins on a card's handle scrolls: else it would put the card elsewhere, and save that. The browser
    // tells them apart: a handle with `touch-action: pan-y` is pulled sideways without a press.
    delay: 200,
    delayOnTouchOnly: true,
    touchStartThreshold: Infinity,
    // The browser's own dragging needs a long press; on the body, the card is not cut off at its list's edge.
    forceFallback: true,
    fallbackOnBody: true,
    scroll: false,
    revertOnSpill,
    onStart: (event: Drag) =>
      void (stops = [holdCard(), followOneFinger(event), scrollAtEdges(revertOnSpill)]),
    onEnd(event: SortableEvent) {
      letGo()
      const { from, to, oldIndex, newIndex } = event
      putBackEndMark(from)
      if (from !== to || oldIndex !== newIndex) onMoved?.(event)
      else onPutBack?.(event)
    },
  }
}
