/*
 * Gets positions from Capacitor's plugin, once or continuously, and passes on only latitude and
 * longitude.
 */
import { Geolocation as GeolocationPlugin } from '@capacitor/geolocation'
import type { Geolocation } from '../geolocation'

export const geolocation: Geolocation = {
  async locate(options) {
    const { latitude, longitude } = (await GeolocationPlugin.getCurrentPosition(options)).coords
    return { latitude, longitude }
  },
  async watch(onFix, onError) {
    // A watch that cannot start calls onError and leaves no id, so the function given back has
    // nothing to clear.
    const id = await GeolocationPlugin.watchPosition({}, fix =>
      fix ? onFix({ latitude: fix.coords.latitude, longitude: fix.coords.longitude }) : onError(),
    ).catch(onError)
    return () => void (id && GeolocationPlugin.clearWatch({ id }))
  },
}
