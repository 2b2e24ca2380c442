/*
 * Replaces the adapter of the shared axios client, so that unit tests can see each request and
 * choose its reply.
 */
import axios from './axios'
import { beforeEach } from 'vitest'
import { createApp } from 'vue'
import { createStores } from '@/js/stores/pinia'

interface SentRequest {
  method?: string
  path: string
  query: Record<string, string>
  body: unknown
}

/** For unit tests: fresh stores, and a client whose requests end here. `answer` gives the reply's body. */
export function fakeErp() {
  const erp = { requests: [] as SentRequest[], answer: (_request: SentRequest): unknown => [] }
  const initial = { ...erp }

  // Registers a hook, so `fakeErp` must be called while tests are being collected, not inside one.
  // The returned object stays the same and is reset in place.
  beforeEach(() => {
    Object.assign(erp, initial, { requests: [] })
    localStorage.clear()
    createApp({}).use(createStores())
    axios.defaults.adapter = async config => {
      // The base only lets a relative address be parsed.
      const { pathname, searchParams } = new URL(axios.getUri(config), 'http://erp')
      const request = {
        method: config.method?.toUpperCase(),
        path: pathname,
        query: Object.fromEntries(searchParams),
        body: config.data && JSON.parse(config.data),
      }
      // Recorded before `answer` runs, so a request is listed even when `answer` throws to imitate
      // a failure.
      erp.requests.push(request)
      return { data: await erp.answer(request), status: 200, statusText: '', headers: {}, config }
    }
  })
  return erp
}
