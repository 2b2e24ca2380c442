/*
 * Locks or frees the screen's orientation. A pretend device comes before the shell and only
 * records the calls; a plain browser ignores them.
 */
import { onDevice } from './onDevice'
import { note, pretend } from './pretend'

export interface Orientation {
  lock(to: 'portrait' | 'landscape'): void
  unlock(): void
}

/** A browser's window is its user's to turn. */
const inBrowser: Orientation = { lock() {}, unlock() {} }

const pretended: Orientation = {
  lock: to => note('orientation', to),
  unlock: () => note('orientation', 'unlocked'),
}

export const orientation = pretend ? pretended : (onDevice('orientation') ?? inBrowser)
