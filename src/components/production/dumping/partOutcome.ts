import type { Open } from '@/composables/useErpCall'

/** Whether a part whose request got no answer has gone. Undefined: the ERP does not say, or others have moved some too. */
export function hasGone(part: number, before: number, now: number | undefined) {
  if (now === before - part) return true
  if (now === before) return false
}

/** Whoever is asked about an earlier part judges by what the screen shows: that must not be from before it. */
export const askAfter =
  (load: () => Promise<unknown>) =>
  async <Answer>({ stage }: Open, askAsUsual: () => Promise<Answer>) => {
    if (stage === 'unanswered') await load()
    return askAsUsual()
  }
