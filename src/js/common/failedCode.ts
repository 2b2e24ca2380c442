const failedBefore = new WeakSet<object>()

/**
 * Code that is loaded on demand has not come. Older browsers never ask again for a script that has failed once: only a
 * new start gets it. `loader` says what it was.
 */
export async function takeFailedCode(loader: object, failure: unknown) {
  const isRepeated = failedBefore.has(loader)
  failedBefore.add(loader)
  const script = isRepeated && /https?:\S+\.js$/.exec(String(failure))?.[0]
  if (script && (await fetch(script).catch(() => undefined))?.ok) location.reload()
}
