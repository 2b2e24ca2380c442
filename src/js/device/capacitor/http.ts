import { CapacitorHttp, type HttpResponse } from '@capacitor/core'
import type { Http } from '../http'

const WITHOUT_BODY = [204, 205, 304]

/** The shell takes the quotes off a JSON text but leaves its escapes. What is no JSON it hands on as it came. */
function quoted(text: string) {
  try {
    return text && JSON.stringify(JSON.parse(`"${text}"`))
  } catch {
    return text
  }
}

/** The shell parses whatever calls itself JSON, gives other errors as text, and the rest in base64. */
function bodyOf({ status, data }: HttpResponse, contentType: string) {
  if (WITHOUT_BODY.includes(status)) return null
  if (typeof data !== 'string') return JSON.stringify(data)
  if (contentType.includes('application/json')) return quoted(data)
  return status >= 400 ? data : Uint8Array.from(atob(data), char => char.charCodeAt(0))
}

/**
 * Sends from outside the web view: no preflight, no cache. Capacitor's own replacement of `fetch` serves
 * only for files, since it rewrites JSON bodies, spoils a token that holds an escape, and reuses connections.
 */
export const http: Http = {
  async fetch(input, init) {
    const request = new Request(input, init)
    if (new URL(request.url).origin === location.origin) return fetch(request)

    const reply = await CapacitorHttp.request({
      url: request.url,
      method: request.method,
      // When a reused connection breaks, Android sends the request again by itself: a second booking.
      headers: { ...Object.fromEntries(request.headers), Connection: 'close' },
      data: (await request.text()) || undefined,
      responseType: 'arraybuffer',
    })
    const contentType =
      Object.entries(reply.headers).find(([name]) => /^content-type$/i.test(name))?.[1] ?? ''
    return new Response(bodyOf(reply, contentType), {
      status: reply.status,
      headers: { 'Content-Type': contentType },
    })
  },
}
