/** A double click marks text, and would mark the whole page that its first half has opened. */
export function markOnlyWhatIsPressedTwice() {
  let pressed: EventTarget | null = null

  function onPress(event: MouseEvent) {
    const isElsewhere = event.detail > 1 && event.target !== pressed
    pressed = event.target
    if (isElsewhere && !(event.target as Element).matches(':read-write, select')) event.preventDefault()
  }

  document.addEventListener('mousedown', onPress, true)
}
