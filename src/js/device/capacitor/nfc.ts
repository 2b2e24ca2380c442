import { CapacitorNfc } from '@capgo/capacitor-nfc'
import type { Nfc } from '../nfc'

const readers = new Set<(id: number[]) => void>()
let connected: Promise<unknown> | undefined

/** For good: the plugin keeps a tag that nobody hears, and would sign the next user in with that card. */
const connect = () =>
  (connected ??= CapacitorNfc.addListener('nfcEvent', ({ tag }) => {
    for (const onTag of [...readers]) onTag([...Int8Array.from(tag.id ?? [])])
  }))

export const nfc: Nfc = {
  async status() {
    const { status } = await CapacitorNfc.getStatus()
    return status === 'NO_NFC' || status === 'NFC_DISABLED' ? status : 'ON'
  },

  // Scanning is never stopped: after a stop and a quick start, the plugin would not resume it with the app.
  async listen(onTag) {
    await connect()
    await CapacitorNfc.startScanning()
    readers.add(onTag)
    return () => void readers.delete(onTag)
  },
}
