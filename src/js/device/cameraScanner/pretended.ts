/*
 * Plays a camera by means of events: prepare subscribes to the codes, each code joins a queue, and
 * scan takes the oldest or sleeps until one comes. The queue, the light and the side live in the
 * closure, so a release has to empty the queue before the next prepare.
 */
import { failIfToldTo, note, onPretendEvent, type PretendDevice } from '../pretend'
import type { CameraAccess, CameraScanner } from './types'

/** Sees the codes of the event "pretend-code". Only its back camera has a light. */
export function pretended(device: PretendDevice): CameraScanner {
  const seen: string[] = []
  // Holds the resolver of a scan that found the queue empty. Calling it once more after that scan
  // has its answer does nothing.
  let wake = () => {}
  let stopLooking: (() => void) | undefined
  let side = 'back'
  let lightEnabled = false

  const userAnswers = () =>
    new Promise<CameraAccess>(answer => onPretendEvent('pretend-camera-answer', answer))

  return {
    async prepare() {
      failIfToldTo('camera')
      const access = device.camera === 'asking' ? await userAnswers() : (device.camera ?? 'authorized')
      if (access !== 'authorized') return access
      note('camera', 'on')
      side = 'back'
      lightEnabled = false
      // A second prepare without a release keeps the first subscription; another one would queue
      // each code twice.
      stopLooking ??= onPretendEvent('pretend-code', (code: string) => {
        seen.push(code)
        wake()
      })
      return access
    },
    async scan() {
      if (!seen.length) await new Promise<void>(resolve => (wake = resolve))
      failIfToldTo('camera')
      return seen.shift()!
    },
    show: async () => note('camera', 'shown'),
    async useCamera(wanted) {
      failIfToldTo('camera')
      side = wanted
      lightEnabled = false
      note('camera', side)
    },
    async setLight(on) {
      lightEnabled = on
      note('camera', on ? 'light on' : 'light off')
    },
    status: async () => ({ canChangeCamera: true, canEnableLight: side === 'back', lightEnabled }),
    openSettings: () => note('camera', 'settings'),
    release() {
      if (stopLooking) note('camera', 'off')
      stopLooking?.()
      stopLooking = undefined
      seen.length = 0
      // With its resolver gone, a scan that still waits stays unanswered, even when codes come
      // after the next prepare.
      wake = () => {}
    },
  }
}
