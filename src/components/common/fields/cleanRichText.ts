import DOMPurify from 'dompurify'

const ALLOWED_TAGS = ['b', 'strong', 'i', 'em', 'u', 's', 'strike', 'br', 'div', 'p', 'span']

/** Formatting and nothing else. Empty when no text is left: an emptied editor still holds a line break. */
export function cleanRichText(markup: string | null | undefined) {
  const words = DOMPurify.sanitize(markup ?? '', { ALLOWED_TAGS: [], RETURN_DOM_FRAGMENT: true })?.textContent
  if (!words?.trim()) return ''
  return DOMPurify.sanitize(markup ?? '', {
    ALLOWED_TAGS,
    ALLOWED_ATTR: [],
    ALLOW_DATA_ATTR: false,
    ALLOW_ARIA_ATTR: false,
  })
}
