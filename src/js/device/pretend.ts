import type { CameraAccess } from './cameraScanner/types'

/** What a test or the desk panel may change, and what the pretend devices have been asked to do. */
export interface PretendDevice {
  nfc: 'ON' | 'NFC_DISABLED' | 'NO_NFC'
  /** Authorized if not given. "asking" waits for the event "pretend-camera-answer". */
  camera?: CameraAccess | 'asking'
  /** Null: no fix. */
  position?: { latitude: number; longitude: number } | null
  /** The services that refuse their work. */
  failing: ('nfc' | 'camera' | 'files' | 'installer')[]
  /** In order, such as `['vibration', 200]`. */
  calls: [service: string, ...details: unknown[]][]
}

/** The address ends in "?pretend": somebody tries the app at a desk. */
export const isAtADesk = new URLSearchParams(location.search).has('pretend')

/** Undefined in real use. Browser tests put theirs on the window before the app starts. */
export const pretend: PretendDevice | undefined =
  window.pretendDevice ?? (isAtADesk ? { nfc: 'ON', failing: [], calls: [] } : undefined)

export const note = (...call: PretendDevice['calls'][number]) => void pretend?.calls.push(call)

export function failIfToldTo(service: PretendDevice['failing'][number]) {
  if (pretend?.failing.includes(service)) throw new Error(`The pretend ${service} refuses`)
}

/** Pretend hardware speaks through events on the document. Gives the function that stops listening. */
export function onPretendEvent<Detail>(name: `pretend-${string}`, handler: (detail: Detail) => void) {
  const listener = (event: Event) => handler((event as CustomEvent<Detail>).detail)
  document.addEventListener(name, listener)
  return () => document.removeEventListener(name, listener)
}
