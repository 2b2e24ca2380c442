/** True inside the app's Android shell, whose bridge is there before any script runs. */
export const isDeviceShell = !!(
  globalThis as { Capacitor?: { isNativePlatform?: () => boolean } }
).Capacitor?.isNativePlatform?.()
