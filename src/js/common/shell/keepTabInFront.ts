import { goesOnWithReading } from './keepScannerOffButtons'

const CONTROLS = ':is(a[href], button, input, select, textarea, [tabindex="0"]):not(:disabled)'

/** An outcome's sheet leaves the rest usable. */
const inFront = () =>
  document.querySelector('.feedback-backdrop') ??
  [...document.querySelectorAll('.modal-in:not(.info-sheet)')].at(-1)

/** The kit moves whatever opens to the end of the app, and so do panels: what follows an overlay lies over it. */
const isBehind = (front: Element, element: Element) =>
  front.matches('.feedback-backdrop')
    ? !front.contains(element)
    : !(front.compareDocumentPosition(element) & Node.DOCUMENT_POSITION_FOLLOWING)

/** The key alone is followed, and not a scanner's: a field that takes the focus by itself knows why. */
export function keepTabInFront() {
  let tab: KeyboardEvent | undefined

  function onKey(event: KeyboardEvent) {
    if (event.key !== 'Tab' || goesOnWithReading()) return
    tab = event
    setTimeout(() => (tab = undefined)) // By then the browser has moved the focus.
  }

  function onFocus({ target }: FocusEvent) {
    const front = tab && inFront()
    if (!front || !isBehind(front, target as Element)) return
    const controls = [...front.querySelectorAll<HTMLElement>(CONTROLS)].filter(
      control => control.getClientRects().length,
    )
    controls.at(tab!.shiftKey ? -1 : 0)?.focus()
  }

  document.addEventListener('keydown', onKey, true)
  document.addEventListener('focusin', onFocus)
}
