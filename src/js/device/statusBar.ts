/*
 * Sets whether the web view lies under the status bar. Pretending records the flag, and a browser
 * ignores the call.
 */
import { onDevice } from './onDevice'
import { note, pretend } from './pretend'

export interface StatusBar {
  /** Otherwise the web view starts below it. */
  setOverlaysWebView(overlays: boolean): void
}

const inBrowser: StatusBar = { setOverlaysWebView() {} }
const pretended: StatusBar = { setOverlaysWebView: overlays => note('statusBar', overlays) }

export const statusBar = pretend ? pretended : (onDevice('statusBar') ?? inBrowser)
