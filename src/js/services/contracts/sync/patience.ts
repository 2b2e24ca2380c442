import { GivenUp } from '@/js/common/erp/failures'
import { onSessionEnd, watchSession } from '@/js/common/session'

/** Of silence: photos take their time over a connection in the fields. */
const PATIENCE_MS = 5 * 60_000

const waits = new Set<() => void>()
let timesGivenUp = 0

export const stopWaiting = () => waits.forEach(giveUp => giveUp())
onSessionEnd(stopWaiting)

/**
 * Requests have no time-out, and one that hangs must not hold up every later run: given up, it has failed. One that
 * calls `heard` while its reply comes in has all the time that it needs.
 */
export async function answerOf<Reply>(send: (heard: () => void) => Promise<Reply>) {
  let giveUp = () => {}
  const givenUp = new Promise<never>((_, reject) => {
    giveUp = () => {
      timesGivenUp++
      reject(new GivenUp())
    }
  })
  let timer = setTimeout(giveUp, PATIENCE_MS)
  function heard() {
    if (!waits.has(giveUp)) return // What was given up may still come in.
    clearTimeout(timer)
    timer = setTimeout(giveUp, PATIENCE_MS)
  }
  waits.add(giveUp)
  try {
    return await Promise.race([send(heard), givenUp])
  } finally {
    clearTimeout(timer)
    waits.delete(giveUp)
  }
}

/** Gives whether a run goes on: after a sign-out, or a request that was given up, the rest is for the next one. */
export function watchRun() {
  const isSameSession = watchSession()
  const before = timesGivenUp
  return () => isSameSession() && timesGivenUp === before
}
