// Lets the web build start while the Wi-Fi is gone or silent. It keeps the app's own files, never a reply of the ERP.
const CACHE = 'app'
const APP_FILE = /^\/($|assets\/|css\/|media\/|[\w-]+\.svg$)/
const PATIENCE_MS = 3000

// One file has been waited for in vain. The others are not, until the server answers again.
let isSilent = false

// A newer start page, and the scripts and styles that it names. Kept without them, it would start as a white page.
let newPage

async function keepWholePage(cache) {
  const page = newPage
  if (!page) return
  const kept = await Promise.all(page.files.map(file => cache.match(file)))
  if (!kept.every(Boolean) || page !== newPage) return
  newPage = undefined
  await cache.put('/', page.reply)
}

async function keep(request, reply, cache) {
  if (new URL(request.url).pathname === '/') {
    const files = (await reply.clone().text()).match(/\/(assets|css)\/[\w.-]+\.(js|css)/g) ?? []
    newPage = { reply, files }
  } else await cache.put(request, reply)
  await keepWholePage(cache)
}

async function fetchAndKeep(request, cache) {
  const reply = await fetch(request)
  isSilent = false
  if (reply.status === 200) void keep(request, reply.clone(), cache)
  return reply
}

async function freshOrKept(request) {
  const cache = await caches.open(CACHE)
  const kept = await cache.match(request, { ignoreSearch: true })
  const fresh = fetchAndKeep(request, cache).catch(() => kept ?? Response.error())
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
  if (origin === location.origin && event.request.method === 'GET' && APP_FILE.test(pathname))
    event.respondWith(freshOrKept(event.request))
})
