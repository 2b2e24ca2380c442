import { Geolocation as GeolocationPlugin } from '@capacitor/geolocation'
import type { Geolocation } from '../geolocation'

export const geolocation: Geolocation = {
  async locate(options) {
    const { latitude, longitude } = (await GeolocationPlugin.getCurrentPosition(options)).coords
    return { latitude, longitude }
  },
}
