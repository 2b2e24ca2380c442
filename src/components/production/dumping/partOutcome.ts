/** Whether a part whose request got no answer has gone. Undefined: the ERP does not say, or others have moved some too. */
export function hasGone(part: number, before: number, now: number | undefined) {
  if (now === before - part) return true
  if (now === before) return false
}
