import { onDevice } from './onDevice'
import { note, pretend } from './pretend'

export interface Vibration {
  vibrate(ms: number): void
}

/**
 * The optional call covers browsers without navigator.vibrate, and void drops the boolean that the
 * others return.
 */
const inBrowser: Vibration = { vibrate: ms => void navigator.vibrate?.(ms) }
const pretended: Vibration = { vibrate: ms => note('vibration', ms) }

export const vibration = pretend ? pretended : (onDevice('vibration') ?? inBrowser)
