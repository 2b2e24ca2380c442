import { escapeMarkup } from '@/js/common/feedback/BKNotificationSupport'

/** The text colour for a background. */
export function getContrastColor(hexColor: string | null | undefined) {
  const hex = (hexColor ?? '').replace('#', '')
  const channel = (start: number) => parseInt(hex.slice(start, start + 2), 16)
  const brightness = (0.299 * channel(0) + 0.587 * channel(2) + 0.114 * channel(4)) / 255
  return brightness > 0.5 ? '#000' : '#fff'
}

/** Markup in which every occurrence of `term` is marked, and everything else is escaped. */
export function highlight(
  text: string | null | undefined,
  term: string | null | undefined,
  { className = 'highlighted-text' } = {},
) {
  if (!text || !term) return undefined
  const literal = term.replace(/[\\^$.*+?()[\]{}|]/g, '\\$&')
  return text
    .split(new RegExp(`(${literal})`, 'i'))
    .map(escapeMarkup)
    .map((piece, index) => (index % 2 ? `<span class="${className}">${piece}</span>` : piece))
    .join('')
}
