/**
 * An order's note as text. It may be markup of the order form's editor, or plain, from the office: only what that editor
 * writes counts as a tag, so that "< 20 kg" stays.
 */
export const noteText = (note: string | null | undefined) =>
  (note ?? '')
    .replace(/<(?:br|div|p)(?:\s[^<>]*)?\/?>/gi, '\n')
    .replace(/<\/?(?:b|strong|i|em|u|s|strike|div|p|span)(?:\s[^<>]*)?>/gi, '')
    .replaceAll('&nbsp;', ' ')
    .replaceAll('&lt;', '<')
    .replaceAll('&gt;', '>')
    .replaceAll('&amp;', '&')
    .trim()
