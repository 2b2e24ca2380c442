/**
 * A double click marks text, and would mark the whole page that its first half has opened. Where the cursor is in a
 * field, the press still has to leave it: that takes what was typed.
 */
export function markOnlyWhatIsPressedTwice() {
  let pressed: EventTarget | null = null

  function onPress(event: MouseEvent) {
    const isElsewhere = event.detail > 1 && event.target !== pressed
    pressed = event.target
    const isTyping = [event.target as Element, document.activeElement].some(element =>
      element?.matches(':read-write, select'),
    )
    if (isElsewhere && !isTyping) event.preventDefault()
  }

  document.addEventListener('mousedown', onPress, true)
}
