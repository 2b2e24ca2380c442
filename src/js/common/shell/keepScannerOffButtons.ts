import { shownDialog } from '@/js/common/feedback/dialogs'

const CONTROLS = 'button, a, [role="button"], input[type="checkbox"], input[type="radio"]'
/** A scanner's keys follow one another faster than anybody types. */
export const SCANNER_PACE_MS = 100

let lastTyped = -Infinity
/** Characters have come where they mean nothing, as on a button: only a scanner, fast or slow, sends them. */
let isTypedInVain = false
let isReading = false

/** Whether the key that is being handled goes on with a reading. */
export const goesOnWithReading = () => isReading

export const isCharacter = ({ key = '', ctrlKey, metaKey, altKey }: KeyboardEvent) =>
  key.length === 1 && !metaKey && ctrlKey === altKey // Both of them are AltGr.

function followReading(event: KeyboardEvent) {
  const isInText = (event.target as Element).matches?.(':read-write, select')
  isReading = event.timeStamp - lastTyped < SCANNER_PACE_MS || (isTypedInVain && !isInText)
  if (isCharacter(event)) {
    lastTyped = event.timeStamp
    isTypedInVain = !isInText && (isReading || event.key !== ' ')
  } else if (['Enter', 'Tab', 'Backspace', 'Delete'].includes(event.key)) isTypedInVain = false
}

/** A hardware scanner types wherever the focus is, and its Enter would press the button tapped last. */
export function keepScannerOffButtons() {
  function onKey(event: KeyboardEvent) {
    followReading(event)
    const control = (event.target as Element).closest?.(CONTROLS)
    if (!control || (event.key !== 'Enter' && event.key !== ' ')) return
    const isCovered = shownDialog.value && !control.closest('[role="alertdialog"]')
    if (isReading || isCovered) event.preventDefault()
  }

  function onClick({ detail: taps }: MouseEvent) {
    if (!taps) return
    isTypedInVain = false
    if (document.activeElement?.matches(CONTROLS)) (document.activeElement as HTMLElement).blur()
  }

  document.addEventListener('keydown', onKey, true)
  document.addEventListener('click', onClick, true)
}
