/*
 * Hides the splash screen through the shell, records the call when pretending, and does nothing in
 * a browser.
 */
import { onDevice } from './onDevice'
import { note, pretend } from './pretend'

export interface SplashScreen {
  hide(): void
}

const inBrowser: SplashScreen = { hide() {} }
const pretended: SplashScreen = { hide: () => note('splashScreen', 'hidden') }

export const splashScreen = pretend ? pretended : (onDevice('splashScreen') ?? inBrowser)
