// Lets the web build start while the Wi-Fi is gone or silent. It keeps the app's own files, never a reply of the ERP.
const CACHE = 'app'
const APP_FILE = /^\/($|assets\/|css\/|media\/|[\w-]+\.svg$)/
// Their names bear a hash of their content: what is kept is never out of date.
const HASHED_FILE = /^\/(assets|css)\//
const PATIENCE_MS = 3000

// One file has been waited for in vain. The others are not, until the server answers again.
let isSilent = false

// A newer start page, and the scripts and styles that it names. Kept without them, it would start as a white page.
let newPage

// Many servers answer a missing script with the start page.
const isPage = reply => /html/.test(reply.headers.get('Content-Type'))

async function keptOf(file, cache) {
  const kept = await cache.match(file, { ignoreSearch: true })
  return HASHED_FILE.test(file) && kept && isPage(kept) ? undefined : kept
}

async function keepWholePage(cache) {
  const page = newPage
  if (!page) return
  const kept = await Promise.all(page.files.map(file => keptOf(file, cache)))
  if (!kept.every(Boolean) || page !== newPage) return
  newPage = undefined
  await cache.put('/', page.reply)
}

async function keep(file, reply, cache) {
  if (file === '/') {
    const files = (await reply.clone().text()).match(/\/(assets|css)\/[\w.-]+\.(js|css)/g) ?? []
    newPage = { reply, files }
  } else if (!isPage(reply)) await cache.put(file, reply)
  await keepWholePage(cache)
}

async function fetchAndKeep(request, file, cache) {
  const reply = await fetch(request)
  isSilent = false
  if (reply.status === 200) void keep(file, reply.clone(), cache)
  return reply
}

async function freshOrKept(request, file) {
  const cache = await caches.open(CACHE)
  const kept = await keptOf(file, cache)
  if (kept && HASHED_FILE.test(file)) return kept
  const fresh = fetchAndKeep(request, file, cache).catch(() => kept ?? Response.error())
  if (!kept) return fresh

  let timer
  const late = new Promise(resolve => (timer = setTimeout(resolve, isSilent ? 0 : PATIENCE_MS)))
  const reply = await Promise.race([fresh, late])
  clearTimeout(timer)
  isSilent ||= !reply
  return reply ?? kept
}

addEventListener('fetch', event => {
  const { origin, pathname } = new URL(event.request.url)
  const { method, cache } = event.request
  // Who asks with "no-store" wants to know whether the server is there.
  if (origin === location.origin && method === 'GET' && cache !== 'no-store' && APP_FILE.test(pathname))
    event.respondWith(freshOrKept(event.request, pathname))
})
