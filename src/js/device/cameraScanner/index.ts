/*
 * Picks one scanner when loaded: the pretended one first, then the device's, else the browser's.
 */
import { onDevice } from '../onDevice'
import { pretend } from '../pretend'
import { inBrowser } from './inBrowser'
import { pretended } from './pretended'

export const cameraScanner = pretend ? pretended(pretend) : (onDevice('cameraScanner') ?? inBrowser)
