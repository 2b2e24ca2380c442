import { onDevice } from './onDevice'
import { note, pretend, type PretendDevice } from './pretend'

export interface Position {
  latitude: number
  longitude: number
}

export interface Geolocation {
  /** One fix. It fails without permission, without signal, and when the time is up. */
  locate(options: PositionOptions): Promise<Position>
  /** Follows the device until the function that it gives is called. */
  watch(onFix: (position: Position) => void, onError: () => void): Promise<() => void>
}

const inBrowser: Geolocation = {
  locate: options =>
    new Promise((resolve, reject) =>
      navigator.geolocation.getCurrentPosition(
        ({ coords: { latitude, longitude } }) => resolve({ latitude, longitude }),
        reject,
        options,
      ),
    ),
  async watch(onFix, onError) {
    const id = navigator.geolocation.watchPosition(
      ({ coords: { latitude, longitude } }) => onFix({ latitude, longitude }),
      onError,
    )
    return () => navigator.geolocation.clearWatch(id)
  },
}

/** Among the orange groves of Alzira. */
const SOMEWHERE = { latitude: 39.1604, longitude: -0.4194 }

const pretended = (device: PretendDevice): Geolocation => ({
  async locate(options) {
    note('geolocation', options)
    if (device.position === null) throw new Error('The pretend device has no fix')
    return device.position ?? SOMEWHERE
  },
  async watch(onFix, onError) {
    const report = () => (device.position === null ? onError() : onFix(device.position ?? SOMEWHERE))
    const timer = setInterval(report, 1000)
    report()
    return () => clearInterval(timer)
  },
})

export const geolocation = pretend ? pretended(pretend) : (onDevice('geolocation') ?? inBrowser)
