import { onDevice } from './onDevice'
import { note, pretend, type PretendDevice } from './pretend'

export interface Position {
  latitude: number
  longitude: number
}

export interface Geolocation {
  /** One fix. It fails without permission, without signal, and when the time is up. */
  locate(options: PositionOptions): Promise<Position>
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
}

/** Among the orange groves of Alzira. */
const SOMEWHERE = { latitude: 39.1604, longitude: -0.4194 }

const pretended = (device: PretendDevice): Geolocation => ({
  async locate(options) {
    note('geolocation', options)
    if (device.position === null) throw new Error('The pretend device has no fix')
    return device.position ?? SOMEWHERE
  },
})

export const geolocation = pretend ? pretended(pretend) : (onDevice('geolocation') ?? inBrowser)
