import { GivenUp } from '@/js/common/erp/failures'
import { onSessionEnd, watchSession } from '@/js/common/session'

/** Photos take their time over a connection in the fields. */
const PATIENCE_MS = 5 * 60_000

const waits = new Set<() => void>()
let timesGivenUp = 0

export const stopWaiting = () => waits.forEach(giveUp => giveUp())
onSessionEnd(stopWaiting)

/** Requests have no time-out, and one that hangs must not hold up every later run: given up, it has failed. */
export async function answerOf<Reply>(request: Promise<Reply>) {
  let giveUp = () => {}
  const givenUp = new Promise<never>((_, reject) => {
    giveUp = () => {
      timesGivenUp++
      reject(new GivenUp())
    }
  })
  const timer = setTimeout(giveUp, PATIENCE_MS)
  waits.add(giveUp)
  try {
    return await Promise.race([request, givenUp])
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
