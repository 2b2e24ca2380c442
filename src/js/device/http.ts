/*
 * Sends requests through the shell's service on a device, and through the page's own fetch
 * elsewhere.
 */
import { onDevice } from './onDevice'

/** The way to the ERP. */
export interface Http {
  fetch(input: RequestInfo | URL, init?: RequestInit): Promise<Response>
}

const inBrowser: Http = { fetch: (input, init) => fetch(input, init) }

export const http = onDevice('http') ?? inBrowser
