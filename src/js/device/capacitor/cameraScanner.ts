import { BarcodeScanner, LensFacing } from '@capacitor-mlkit/barcode-scanning'
import { logError } from '@/js/utils/log'
import type { CameraScanner } from '../cameraScanner/types'

/** From `prepare` to `release`. */
interface Opening {
  /** Of the running camera. */
  lensFacing?: LensFacing
  request?: { resolve(code: string): void; reject(error: Error): void }
}
let current: Opening | undefined
let connected: Promise<unknown> | undefined
let lastStep: Promise<unknown> = Promise.resolve()

/** A stop that overtakes a start would leave the camera on. */
function inTurn(step: () => Promise<void>) {
  const done = lastStep.then(step)
  lastStep = done.catch(() => {})
  return done
}

/** The plugin names the symbology before a GS1-128 code. That is no part of what the label says. */
const withoutSymbology = (code: string) => code.replace(/^\]C1/, '')

/** The plugin reports all that it sees, all the time. What no request waits for is dropped. */
const connect = () =>
  (connected ??= Promise.all([
    BarcodeScanner.addListener('barcodesScanned', ({ barcodes }) => {
      const code = barcodes.find(({ rawValue }) => rawValue)?.rawValue
      if (code) current?.request?.resolve(withoutSymbology(code))
    }),
    BarcodeScanner.addListener('scanError', ({ message }) => current?.request?.reject(new Error(message))),
  ]))

const startCamera = (opening: Opening, lensFacing: LensFacing) =>
  inTurn(async () => {
    if (opening !== current) return
    await BarcodeScanner.startScan({ lensFacing })
    opening.lensFacing = lensFacing
  })

export const cameraScanner: CameraScanner = {
  async prepare() {
    const opening: Opening = (current = {})
    if (!(await BarcodeScanner.isSupported()).supported) return 'absent'
    if ((await BarcodeScanner.requestPermissions()).camera !== 'granted') return 'denied'
    await connect()
    // Some wall-mounted tablets have only a front camera.
    await startCamera(opening, LensFacing.Back).catch(() => startCamera(opening, LensFacing.Front))
    return 'authorized'
  },

  scan: () =>
    new Promise((resolve, reject) => {
      if (current) current.request = { resolve, reject }
    }),

  async show() {}, // The picture lies behind the web view as long as the camera runs.

  async useCamera(side) {
    const opening = current
    if (!opening?.lensFacing) return
    try {
      await startCamera(opening, side === 'front' ? LensFacing.Front : LensFacing.Back)
    } catch (error) {
      await startCamera(opening, opening.lensFacing)
      throw error
    }
  },

  setLight: on => (on ? BarcodeScanner.enableTorch() : BarcodeScanner.disableTorch()),

  async status() {
    const { available } = await BarcodeScanner.isTorchAvailable()
    const { enabled } = await BarcodeScanner.isTorchEnabled()
    const canEnableLight = available && current?.lensFacing === LensFacing.Back
    // The plugin does not tell which cameras there are: a switch to a missing one fails and is undone.
    return { canChangeCamera: true, canEnableLight, lightEnabled: canEnableLight && enabled }
  },

  openSettings: () => void BarcodeScanner.openSettings().catch(logError),

  release() {
    if (current) inTurn(() => BarcodeScanner.stopScan()).catch(logError)
    current = undefined
  },
}
