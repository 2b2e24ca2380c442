/*
 * Scans barcodes with the browser's camera, shown in a video behind the page. `prepare` opens the
 * camera and loads the decoder, `scan` then looks at the picture until it finds a code, and
 * `release` ends it all. The steps share `current`: whatever waits compares its own opening with
 * it afterwards, and gives up if that has been released or replaced.
 */
import { t } from '@/js/i18n'
import type { CameraScanner } from './types'

/**
 * The DOM's own types do not know the torch, hence the casts below.
 */
type Torch = { torch?: boolean }
type Decoder = Awaited<ReturnType<typeof import('./decoder').loadDecoder>>

/** Between two looks at the picture, so that a cheap tablet still answers to taps. */
const PAUSE_MS = 100
const FACING = { front: 'user', back: 'environment' }

/** From `prepare` to `release`. */
interface Opening {
  video: HTMLVideoElement
  track?: MediaStreamTrack
  decoder?: Decoder
}
let current: Opening | undefined

/**
 * For a scan whose opening is gone: its caller gets neither a code nor an error.
 */
const never = new Promise<never>(() => {})

async function startCamera(opening: Opening, camera: MediaTrackConstraints) {
  opening.track?.stop() // Most tablets run only one camera at a time.
  const stream = await navigator.mediaDevices.getUserMedia({ video: { width: 1280, height: 720, ...camera } })
  opening.track?.stop() // Another switch was still under way.
  opening.track = stream.getVideoTracks()[0]
  // Released while the camera was starting: without this stop it would stay on with nobody to turn
  // it off.
  if (opening !== current) return opening.track?.stop()
  opening.video.srcObject = stream
  // Fires when the camera is lost, not on our own `stop()`. The next look of `scan` then finds no
  // decoder and throws.
  opening.track?.addEventListener('ended', () => (opening.decoder = undefined))
}

export const inBrowser: CameraScanner = {
  async prepare() {
    if (!navigator.mediaDevices) return 'absent' // Also on a page that is not served by HTTPS.
    // Browsers let a muted video start without a tap, and `playsInline` keeps phones from showing
    // it full screen.
    const video = Object.assign(document.createElement('video'), { muted: true, playsInline: true })
    video.autoplay = true
    video.style.cssText =
      'position: fixed; inset: 0; z-index: -1; width: 100%; height: 100%; object-fit: cover'
    // Set before the first wait, so that a release during the start is noticed.
    const opening: Opening = (current = { video })
    try {
      await startCamera(opening, { facingMode: FACING.back })
    } catch (error) {
      const { name } = error as DOMException
      if (name === 'NotAllowedError') return 'denied'
      if (name === 'NotFoundError') return 'absent'
      throw error
    }
    // Imported only now, so that the decoder is not fetched before a camera has started.
    if (opening === current) opening.decoder = await (await import('./decoder')).loadDecoder()
    return 'authorized'
  },

  async scan() {
    const opening = current
    for (;;) {
      await new Promise(resolve => setTimeout(resolve, PAUSE_MS))
      if (!opening || opening !== current) return never
      const { video, decoder } = opening
      if (!decoder) throw new Error(t('errorPermissionCamera'))
      // Before the first frame has arrived there is nothing to decode, and the look counts as
      // empty.
      const [code] = video.readyState < video.HAVE_CURRENT_DATA ? [] : await decoder.detect(video)
      // Checked again, since the scanner may have been released during the decoding.
      if (code && opening === current) return code.rawValue
    }
  },

  async show() {
    if (current) document.body.prepend(current.video)
  },

  async useCamera(side) {
    const opening = current
    if (!opening) return
    // Read before the switch, which stops this track. If the other side cannot be opened, the same
    // camera is started again and the caller still gets the error.
    const { deviceId } = opening.track?.getSettings() ?? {}
    try {
      await startCamera(opening, { facingMode: FACING[side] })
    } catch (error) {
      await startCamera(opening, { deviceId })
      throw error
    }
  },

  setLight: async torch =>
    current?.track?.applyConstraints({ advanced: [{ torch } as MediaTrackConstraintSet] }),

  async status() {
    const devices = await navigator.mediaDevices.enumerateDevices()
    // Without an open camera both answers about the light are false. `getCapabilities` is called
    // with care, as not every browser has it.
    const track = current?.track
    return {
      canChangeCamera: devices.filter(({ kind }) => kind === 'videoinput').length > 1,
      canEnableLight: !!(track?.getCapabilities?.() as Torch | undefined)?.torch,
      lightEnabled: !!(track?.getSettings() as Torch | undefined)?.torch,
    }
  },

  release() {
    current?.track?.stop()
    current?.video.remove()
    // This also ends a running `scan`, at its next look.
    current = undefined
  },
}
