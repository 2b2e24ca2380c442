export const sleep = (ms: number) => new Promise<void>(resolve => setTimeout(resolve, ms))

/** Kept once the browser has drawn what is there now. */
export const afterNextPicture = () =>
  new Promise<void>(resolve => requestAnimationFrame(() => setTimeout(resolve)))

/** Kept once a view that has just appeared has had time to take the first key, and nothing else is to do. */
export async function whenIdle() {
  await afterNextPicture()
  await sleep(300)
  if ('requestIdleCallback' in window)
    await new Promise(resolve => requestIdleCallback(resolve, { timeout: 1000 }))
}
