import axios from 'axios'
import { http } from '@/js/device/http'

// Many writes are GETs: the browser's cache must neither answer one nor make it wait for an earlier one.
Object.assign(axios.defaults, { adapter: 'fetch', fetchOptions: { cache: 'no-store' } })
axios.defaults.env = { ...axios.defaults.env, fetch: http.fetch }

export default axios
