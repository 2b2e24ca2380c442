// Lets the web build start while the Wi-Fi is gone. It keeps the app's own files, never a reply of the ERP.
const CACHE = 'app'
const APP_FILE = /^\/($|assets\/|css\/|media\/|[\w-]+\.svg$)/

async function freshOrKept(request) {
  const cache = await caches.open(CACHE)
  try {
    const reply = await fetch(request)
    if (reply.status === 200) void cache.put(request, reply.clone())
    return reply
  } catch {
    return (await cache.match(request, { ignoreSearch: true })) ?? Response.error()
  }
}

addEventListener('fetch', event => {
  const { origin, pathname } = new URL(event.request.url)
  if (origin === location.origin && event.request.method === 'GET' && APP_FILE.test(pathname))
    event.respondWith(freshOrKept(event.request))
})
