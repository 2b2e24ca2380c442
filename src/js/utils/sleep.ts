export const sleep = (ms: number) => new Promise<void>(resolve => setTimeout(resolve, ms))

/** Kept once the browser has drawn what is there now. */
export const afterNextPicture = () =>
  new Promise<void>(resolve => requestAnimationFrame(() => setTimeout(resolve)))
