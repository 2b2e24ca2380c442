/**
 * Whether a part whose request got no answer has gone. Undefined: the ERP does not say, or others have moved some too.
 * Of goods that are booked by their kilos alone the containers tell nothing.
 */
export function hasGone(part: number, before: number, now: number | undefined) {
  if (!part || !before) return
  if (now === before - part) return true
  if (now === before) return false
}
