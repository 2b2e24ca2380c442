import axios from 'axios'
import { http } from '@/js/device/http'

// Many writes are GETs: the browser's cache must neither answer one nor make it wait for an earlier one.
Object.assign(axios.defaults, { adapter: 'fetch', fetchOptions: { cache: 'no-store' } })
// Without `Request` it leaves that to `fetch`, and a scanned code goes out sooner.
axios.defaults.env = { ...axios.defaults.env, fetch: http.fetch, Request: null as never }

export default axios
