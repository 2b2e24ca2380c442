/*
 * Times a start from the navigation to the first picture after a key press, and weighs what it
 * took. The watchers are installed before the page's scripts run, and press the key through a
 * function exposed from the test. Once the page is quiet, blocking time, script size and heap are
 * gathered. App and bare page differ only in the element waited for.
 */
import { gzipSync } from 'node:zlib'
import type { Tablet } from '../lab'

/** A key is pressed as soon as `target` exists. The start is over with the first picture after it. */
async function start({ page, slowDown, quiet, memory }: Tablet, target: string) {
  let tellTaken: (time: number) => void
  // The constructor runs its callback at once, so tellTaken is set before it is exposed below.
  const taken = new Promise<number>(resolve => (tellTaken = resolve))
  await page.exposeFunction('pressKey', () => page.keyboard.press('d'))
  await page.exposeFunction('tellTaken', tellTaken!)
  // Relies on window.probe, which the lab installs as an init script too.
  await page.addInitScript(
    `probe.present([${JSON.stringify(target)}]).then(pressKey)
     probe.next('keydown').then(probe.painted).then(tellTaken)`,
  )
  await slowDown()
  // Returns as soon as the navigation commits; the page itself tells when the start is over.
  await page.goto('/', { waitUntil: 'commit' })
  const time = await taken

  await quiet()
  // Scripts requested after the key was taken are left out. The bare page's target is no input, so
  // typed is undefined there and the check below passes it.
  const { blocking, typed, scripts } = await page.evaluate(
    ([target, time]) => ({
      blocking: window.probe.blockingTime(),
      typed: document.querySelector<HTMLInputElement>(`input${target}`)?.value,
      scripts: performance
        .getEntriesByType('resource')
        .filter(({ name, startTime }) => name.endsWith('.js') && startTime < time)
        .map(({ name }) => name),
    }),
    [target, time] as const,
  )
  if (typed === '') throw new Error('The form has lost the key')

  let script = 0
  // A script listed twice counts once. Compressing here keeps the size independent of how the
  // server sends it.
  for (const url of new Set(scripts)) script += gzipSync(await (await fetch(url)).arrayBuffer()).length / 1000
  return { time, script, blocking, heap: (await memory()).heap }
}

export const startOfApp = (tablet: Tablet) => start(tablet, '#login-user')
export const startOfBarePage = (tablet: Tablet) => start(tablet, '.item-title')
