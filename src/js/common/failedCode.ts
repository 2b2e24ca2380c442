const failedBefore = new WeakSet<object>()

/**
 * Code that is loaded on demand has not come. Older browsers never ask again for a script that has failed once, and an
 * update may have taken it off the server: only a new start gets it. `loader` says what it was.
 */
export async function takeFailedCode(loader: object, failure: unknown) {
  const isRepeated = failedBefore.has(loader)
  failedBefore.add(loader)
  if (!isRepeated || !/\.(js|css)$/.test(String(failure))) return
  const start = await fetch(location.href, { cache: 'no-store' }).catch(() => undefined)
  if (start?.ok) location.reload()
}
