import { shownDialog } from '@/js/common/feedback/dialogs'

const CONTROLS = 'button, a, [role="button"], input[type="checkbox"], input[type="radio"]'
/** A scanner's keys follow one another faster than anybody types. */
export const SCANNER_PACE_MS = 100

/** A hardware scanner types wherever the focus is, and its Enter would press the button tapped last. */
export function keepScannerOffButtons() {
  let lastTyped = -Infinity

  function onKey(event: KeyboardEvent) {
    const isScanning = event.timeStamp - lastTyped < SCANNER_PACE_MS
    if (event.key?.length === 1) lastTyped = event.timeStamp
    const control = (event.target as Element).closest?.(CONTROLS)
    if (!control || (event.key !== 'Enter' && event.key !== ' ')) return
    const isCovered = shownDialog.value && !control.closest('[role="alertdialog"]')
    if (isScanning || isCovered) event.preventDefault()
  }

  function onClick({ detail: taps }: MouseEvent) {
    if (taps && document.activeElement?.matches(CONTROLS)) (document.activeElement as HTMLElement).blur()
  }

  document.addEventListener('keydown', onKey, true)
  document.addEventListener('click', onClick, true)
}
