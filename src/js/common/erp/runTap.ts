import { verdictOf } from '@tillora/common/respuesta'
import { shallowReactive, watch } from 'vue'
import { watchSession } from '@/js/common/session'
import { connectivity } from '@/js/device/connectivity'
import { isSameUser, useAppConfigStore } from '@/js/stores/appConfig'
import { logError } from '@/js/utils/log'
import { sleep } from '@/js/utils/sleep'
import { LONG_PATIENCE_MS, PATIENCE_MS, wait, type Call, type ReadOptions } from './attempt'
import { GivenUp, unsentIfOffline } from './failures'
import * as tell from './lateOutcomes'
import { isSame, type AnyCounts } from './settleEarlier'
import * as taps from './taps'
import type { Ending, Screen, Subjects, Tap } from './taps'

export type Run = ReturnType<typeof runTap>

/** Whether the ERP has it. */
export type Look = () => Promise<boolean | undefined>

export const isAccepted = (reply: unknown) => verdictOf(reply)?.Valor !== false

const plainCopy = <Value>(value: Value): Value =>
  value === undefined ? value : JSON.parse(JSON.stringify(value))

/** The work that a tap or a reading starts. It runs to its end, also when nobody waits any more. */
export function runTap(screen: Screen, what: string, subjects: Subjects, counts?: AnyCounts) {
  const isSameSession = watchSession()
  const userNow = () => useAppConfigStore().userLoginData?.UserName
  const tap = shallowReactive<Tap>({
    what,
    subjects,
    user: what ? userNow() : undefined,
    at: Date.now(),
    as: counts?.as,
    entries: counts?.entries,
    sent: plainCopy(counts?.sent),
    endings: {},
    stage: 'waiting',
    sender: screen,
  })
  if (what) taps.add(tap)
  const foundHere = new Set(taps.screens)

  const openWaits = new Set<() => void>()
  let isAwaited = true
  let isCancelled = false
  /** It has stopped before its last part: a read has failed, or nobody was there to answer. */
  let isCut = false
  /** Something has gone wrong while no screen was there to tell it. */
  let isUntold = false
  /** The work has texts of its own that tell how it ends. */
  let isToldByName = false
  let release = () => {}
  const released = new Promise<void>(resolve => (release = resolve))
  let endReads = () => {}
  const cancelled = new Promise<never>((_, reject) => (endReads = () => reject(new GivenUp())))
  cancelled.catch(() => {}) // Mostly nothing is being read.

  /** Whether the operator is still at its screen, which then tells the outcome. */
  const isSeen = () => isAwaited && screen.isInFront() && isSameSession()

  /** Frees the screen. The work runs on. */
  function letGo({ isQuiet = isToldByName } = {}) {
    if (!isAwaited) return
    isAwaited = false
    if (tap.stage === 'waiting') tap.stage = 'givenUp'
    for (const stopWaiting of openWaits) stopWaiting()
    release()
    if (!isQuiet && screen.isInFront() && isSameSession()) tell.tellRunsOn(what)
  }

  function cancel() {
    isCancelled = true
    endReads()
  }

  /** Once nobody waits, a read is given up after a minute. A write is followed to its end. */
  async function givenUp(): Promise<never> {
    await released
    await sleep(LONG_PATIENCE_MS)
    throw new GivenUp()
  }

  async function step<Reply>(call: Call<Reply>, options: ReadOptions, isWrite = false) {
    let isOffline = !connectivity.isOnline()
    // A moment of network is enough for it to arrive.
    const stopWatching = connectivity.watch(() => (isOffline = false))
    const cancellable = options.cancellable && !taps.hasSent(tap)
    const waiting = {
      // Also before anything is sent: whoever goes back to correct something would think it cancelled.
      backText: what && !cancellable ? tell.stillWaitingText(what) : undefined,
      ...options,
      // Another page must not be covered by what was begun here.
      preloader: screen.isInFront() ? options.preloader : false,
      cancellable,
    }
    const patience = isWrite ? PATIENCE_MS : undefined
    const stopWaiting = isAwaited ? wait(waiting, { patience, onCancel: cancel, onLetGo: letGo }) : () => {}
    openWaits.add(stopWaiting)
    try {
      return { reply: await Promise.race(isWrite ? [call()] : [call(), cancelled, givenUp()]) }
    } catch (error) {
      if (!isCancelled) logError(error)
      return { error: isWrite ? unsentIfOffline(error, isOffline) : error }
    } finally {
      stopWatching()
      stopWaiting()
      openWaits.delete(stopWaiting)
    }
  }

  /** `isTold`: the screen says why. */
  function cut({ isTold = isSeen() } = {}) {
    isCut = true
    isUntold ||= !isTold
  }

  function note(part: string, ending: Ending) {
    tap.endings = { ...tap.endings, [part]: ending }
    if (what) taps.store()
    if (ending === 'done') isCut = false
    else if (ending !== 'unanswered') isUntold ||= !isSeen()
  }

  /** After a lost reply: asks whether the ERP has it. "No" proves nothing, as it may still be at work. */
  async function lookFor(step: string, lookForStep?: Look) {
    if (!lookForStep && step !== what) return // The look for the whole says nothing of this part.
    const look = lookForStep ?? (async () => counts?.look?.(tap.sent as never))
    const isThere = isSameSession() ? await look() : undefined
    if (isThere === false) tap.missing = { part: step, look }
    return (tap.isFound = isThere || undefined)
  }

  /** With `counts` by what the work gives, else by the replies. Undefined when in doubt. */
  function isDoneBy(result: unknown) {
    if (counts && result !== undefined) return !!result && isAccepted(result)
    const endings = Object.values(tap.endings)
    if (endings.includes('unanswered')) return tap.isFound
    return endings.at(-1) === 'done' && (counts ? undefined : true)
  }

  /** Whether the same has been sent again, and has not ended yet. */
  function isRepeatRunning() {
    const later = taps.successorOf(tap)
    const isRunning = !!later && ['waiting', 'givenUp', 'repeated'].includes(later.stage)
    return isRunning && taps.mayCount(later) && isSame(tap, later) !== false
  }

  /** Gives whether it is done, as far as the ERP has told by its reply or by a look. */
  async function end(result: unknown) {
    const isDone = isDoneBy(result)
    if (tap.as && isDone !== false && isRepeatRunning()) {
      tap.stage = 'repeated'
      for (const other of taps.screens) if (taps.overlap(other.shows(), subjects)) void other.reload(subjects)
      await new Promise<void>(resolve => void watch(isRepeatRunning, () => resolve(), { once: true }))
    }
    const isUnseen = !isSeen()
    const isSettled = !!what && !taps.isOpen(tap) // The operator has said that it is done.
    const later = taps.successorOf(tap)
    const isRepeated = !!later && isSame(tap, later) !== false
    const isOvertaken = !!later && taps.mayCount(later)

    const holders = [...taps.screens].filter(other => other !== screen && other.shows())
    tap.stage = isDone ? 'done' : isDone === undefined ? 'unanswered' : 'refused'
    const mayCountTwice =
      tap.as && !isOvertaken && (isDone ? isUnseen && holders.length > 0 : isDone === undefined)
    if (isDone) tap.heldBy = holders
    if (isDone === false) taps.giveWay(tap)
    if (mayCountTwice) taps.store()
    else taps.close(tap)

    if (isDone && isOvertaken) {
      const isSure = later.stage === 'done' && !tap.isFound && !later.isFound
      if (tap.as && isRepeated) tell.tellArrivedTwice(what, isSure)
      else tell.tellOvertaken(what)
    } else if (isDone && isRepeated) {
      later.isNeedless = true // The repeat has sent nothing yet, and now need not.
      if (later.what !== what) tell.tellNotSent(later.what)
    }
    if (isDone && !isOvertaken && !isSettled && isSameUser(tap.user, userNow()))
      await counts?.onDone(tap.sent as never, result as never)

    // A screen that still waits sees to itself, and to those that were open at the tap. Then only those opened since load
    // again here.
    for (const other of taps.screens)
      if ((isUnseen || !foundHere.has(other)) && taps.overlap(other.shows(), subjects))
        void (other === screen && counts?.look ? showLate(holders) : other.reload(subjects))
    if (!isSettled && !(isOvertaken && isRepeated)) tellEnd()
    return isDone
  }

  /** Until its screen has loaded again, it may still offer what was sent, and the next tap there asks. */
  async function showLate(holders: Screen[]) {
    if (tap.stage !== 'done') return
    Object.assign(tap, { sender: undefined, heldBy: [...holders, screen] })
    if (!taps.isOpen(tap)) taps.add(tap)
    if ((await counts!.look!(tap.sent as never)) === undefined) return
    Object.assign(tap, { sender: screen, heldBy: holders })
    if (!holders.length) taps.close(tap)
  }

  /** Tells by name what the screen has not told. */
  function tellEnd() {
    if (isToldByName || tap.isRetried || isCancelled || (isAwaited && !isUntold)) return
    const endings = Object.values(tap.endings)
    const isAllDone = !isCut && endings.length > 0 && endings.every(ending => ending === 'done')
    if (!what && !endings.length) return
    if (isSameSession() || isAllDone) tell.tellUnseen(tap, isAllDone)
    else taps.tellAtSignIn(tap)
  }

  return {
    tap,
    released,
    isAwaited: () => isAwaited,
    isSeen,
    /** Whether the next part may be sent. */
    goesOn: () =>
      !isCancelled &&
      isSameSession() &&
      !tap.isNeedless &&
      !(tap.overtakenBy && taps.mayCount(tap.overtakenBy)),
    letGo,
    step,
    lookFor,
    note,
    cut,
    tellsByName: () => void (isToldByName = true),
    end,
  }
}
