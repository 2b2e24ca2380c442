/** `scroll-padding` keeps it clear of the bars, which the browser takes for free room. */
function showField(target: EventTarget | null) {
  if (!(target instanceof Element) || !target.matches(':read-write')) return
  const field = target.closest('.form-field') ?? target.closest('.field, .item-input') ?? target
  field.scrollIntoView({ block: 'nearest' })
}

/** On a tap, not on the focus: a reading field takes the focus by itself, and the list must not jump for that. */
export function keepFocusedFieldInSight() {
  document.addEventListener('click', ({ target }) => showField(target))
  window.addEventListener('resize', () => showField(document.activeElement)) // The keyboard has come up.
}
