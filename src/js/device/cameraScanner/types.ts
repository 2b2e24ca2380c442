export interface QRScannerStatus {
  canEnableLight: boolean
  canChangeCamera: boolean
  lightEnabled: boolean
}

export type CameraAccess = 'authorized' | 'denied' | 'restricted' | 'absent'

export interface CameraScanner {
  /** Asks for the permission if need be, and starts the back camera. */
  prepare(): Promise<CameraAccess>
  /** The next code seen. A request that is pending at a release, or made after it, never answers. */
  scan(): Promise<string>
  /** Puts the camera's picture behind the app, which has to turn transparent. */
  show(): Promise<void>
  useCamera(side: 'front' | 'back'): Promise<void>
  setLight(on: boolean): Promise<void>
  status(): Promise<QRScannerStatus>
  /** The app's page in the device's settings. A browser has none. */
  openSettings?(): void
  /** Harmless when there is nothing to release. */
  release(): void
}
