export const sleep = (ms: number) => new Promise<void>(resolve => setTimeout(resolve, ms))

/** Kept once the browser has drawn what is there now. */
export const afterNextPicture = () =>
  new Promise<void>(resolve => requestAnimationFrame(() => setTimeout(resolve)))

/** Kept once the next picture is drawn and nothing else is to do, or after `timeout`. */
export async function afterBusyTime(timeout: number) {
  await afterNextPicture()
  if ('requestIdleCallback' in window) await new Promise(resolve => requestIdleCallback(resolve, { timeout }))
}

/** Kept once a view that has just appeared has had time to take the first key, and nothing else is to do. */
export async function whenIdle() {
  await afterNextPicture()
  await sleep(300)
  await afterBusyTime(1000)
}
