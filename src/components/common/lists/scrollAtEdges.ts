const EDGE = 30
const STEP = 10

const canScroll = (element: Element) =>
  element.scrollHeight > element.clientHeight && /auto|scroll/.test(getComputedStyle(element).overflowY)

function scrollersAt(x: number, y: number) {
  const scrollers: Element[] = []
  for (let element = document.elementFromPoint(x, y); element; element = element.parentElement)
    if (canScroll(element)) scrollers.push(element)
  return scrollers
}

function stepAt(scroller: Element, x: number, y: number) {
  const { left, right, top, bottom } = scroller.getBoundingClientRect()
  if (x < left || x > right) return 0
  if (y > bottom - EDGE) return STEP
  // A page begins under its bar.
  return y < top + parseFloat(getComputedStyle(scroller).paddingTop) + EDGE ? -STEP : 0
}

/**
 * While a card is held. The drag library's own scrolling often runs on when the finger has come back from the edge
 * and rests. `alsoBeyond`: goes on where the card is pushed on beyond the edge.
 */
export function scrollAtEdges(alsoBeyond: boolean) {
  /** The innermost first. */
  let scrollers: Element[] = []
  let finger = { x: 0, y: 0 }

  function follow({ clientX: x, clientY: y }: PointerEvent) {
    const under = scrollersAt(x, y)
    if (under.length || !alsoBeyond) scrollers = under
    finger = { x, y }
  }
  function scroll() {
    scrollers.find(scroller => {
      const before = scroller.scrollTop
      scroller.scrollTop += stepAt(scroller, finger.x, finger.y)
      return scroller.scrollTop !== before
    })
  }
  const timer = setInterval(scroll, 24)
  document.addEventListener('pointermove', follow)
  return () => {
    clearInterval(timer)
    document.removeEventListener('pointermove', follow)
  }
}
