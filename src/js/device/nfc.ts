import { onDevice } from './onDevice'
import { failIfToldTo, onPretendEvent, pretend, type PretendDevice } from './pretend'

export interface Nfc {
  status(): Promise<'ON' | 'NFC_DISABLED' | 'NO_NFC'>
  /** The id comes as signed bytes. Gives the function that stops listening. */
  listen(onTag: (id: number[]) => void): Promise<() => void>
}

const inBrowser: Nfc = {
  status: async () => 'NO_NFC',
  listen: () => Promise.reject(new Error('NO_NFC')),
}

const pretended = (device: PretendDevice): Nfc => ({
  status: async () => device.nfc,
  async listen(onTag) {
    // Thrown inside an async method, the refusal reaches the caller as a rejected promise.
    failIfToldTo('nfc')
    return onPretendEvent('pretend-tag', onTag)
  },
})

export const nfc = pretend ? pretended(pretend) : (onDevice('nfc') ?? inBrowser)
