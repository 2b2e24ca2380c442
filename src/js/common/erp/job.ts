import { watchSession } from '@/js/common/session'
import { connectivity } from '@/js/device/connectivity'
import { useAppConfigStore } from '@/js/stores/appConfig'
import { logError } from '@/js/utils/log'
import { LONG_PATIENCE_MS, PATIENCE_MS, wait, type Call, type ReadOptions } from './attempt'
import { GivenUp, wasNotDone } from './failures'
import { stillWaitingText, tellRunsOn, tellUnseen } from './lateOutcomes'
import { store, tellAtSignIn, type Ending, type Open, type Screen, type Unseen } from './openWrites'

/** What a tap or a reading has set going: it runs on to its end, whoever waits for it. */
export type Job = ReturnType<typeof startJob>

/** `isWhole`: an operation, whose entry on the list names its parts. */
export function startJob(screen: Screen, what?: string, isWhole = false) {
  const isSameSession = watchSession()
  const unseen: Unseen = {
    what: what ?? '',
    user: what && useAppConfigStore().userLoginData?.UserName,
    at: Date.now(),
    endings: {},
  }
  const ownWrites = new Set<Open>()
  const openWaits = new Set<() => void>()
  const givingUp = new Set<() => void>()
  let isAwaited = true
  let hasSent = false
  /** Without a network nothing does, and so nothing is in doubt. */
  let hasLeftDevice = false
  let isCancelled = false
  let isStopped = false
  let isSentAgain = false
  let isCut = false
  let isRefused = false
  let isTold = false
  /** Something has gone wrong while no screen was there to tell it. */
  let isUntold = false
  let onRelease = () => {}
  const released = new Promise<void>(resolve => (onRelease = resolve))

  const giveUpLater = (giveUp: () => void) => void setTimeout(giveUp, LONG_PATIENCE_MS)

  /** Frees the screen, and nothing else. */
  function letGo({ isQuiet = false } = {}) {
    if (!isAwaited) return
    isAwaited = false
    for (const write of ownWrites)
      if (write.stage === 'asking' || write.stage === 'waiting') write.stage = 'givenUp'
    for (const stopWaiting of openWaits) stopWaiting()
    givingUp.forEach(giveUpLater)
    onRelease()
    if (!isQuiet && !screen.isLeft() && isSameSession()) tellRunsOn(what)
  }

  function cancel() {
    isCancelled = true
    for (const giveUp of givingUp) giveUp()
  }

  /** A read has a minute once nobody waits any more. What has been sent is followed to its end. */
  async function step<Reply>(
    call: Call<Reply>,
    options: ReadOptions & { tellsByName?: boolean },
    isWrite = false,
  ) {
    const hadLeftDevice = hasLeftDevice
    let isOffline = !connectivity.isOnline()
    // A moment of network is enough for it to arrive.
    const stopWatching = connectivity.watch(() => (isOffline = false))
    hasSent ||= isWrite
    hasLeftDevice ||= isWrite
    // Nobody has been shown that it runs: its own texts say how it ends.
    const isQuiet = options.tellsByName && options.preloader === false
    const cancellable = options.cancellable && !hasSent
    const stopWaiting = isAwaited
      ? wait(
          {
            // Also before anything is sent: who goes back to put something right would take it for cancelled.
            backText: hasSent || (what && !cancellable) ? stillWaitingText(what) : undefined,
            ...options,
            // Another page must not be covered by what was begun here.
            preloader: screen.isLeft() ? false : options.preloader,
            cancellable,
          },
          {
            patience: isWrite ? PATIENCE_MS : undefined,
            onCancel: cancel,
            onLetGo: () => letGo({ isQuiet }),
          },
        )
      : () => {}
    openWaits.add(stopWaiting)
    let giveUp = () => {}
    const givenUp = new Promise<never>((_, reject) => (giveUp = () => reject(new GivenUp())))
    if (!isWrite) givingUp.add(giveUp)
    if (!isWrite && !isAwaited) giveUpLater(giveUp)
    try {
      return { reply: await Promise.race([call(), givenUp]) }
    } catch (error) {
      if (!isCancelled) logError(error)
      const isUnsent = isOffline || wasNotDone(error)
      if (isUnsent) hasLeftDevice = hadLeftDevice
      return { error, isUnsent }
    } finally {
      stopWatching()
      stopWaiting()
      openWaits.delete(stopWaiting)
      givingUp.delete(giveUp)
    }
  }

  const hasScreen = () => isAwaited && !screen.isLeft()

  function setEnding(part = what ?? '', ending: Ending) {
    unseen.endings[part] = ending
    if (isWhole && what) store()
  }

  /** Tells by name what the screen has not told. */
  function end() {
    const endings = Object.values(unseen.endings)
    const isDone = !isCut && endings.length > 0 && endings.every(ending => ending === 'done')
    if (isCancelled || isTold || (isAwaited && !isUntold)) return
    if (isSentAgain && !isDone) return // It would deny what has been recorded since.
    if (!what && !endings.length) return
    if (isSameSession() || isDone) tellUnseen(unseen, isDone)
    else tellAtSignIn(unseen)
  }

  return {
    what,
    isWhole,
    endings: unseen.endings,
    released,
    isAwaited: () => isAwaited,
    hasSent: () => hasSent,
    hasLeftDevice: () => hasLeftDevice,
    /** Whether the next part may be sent. */
    goesOn: () => !isCancelled && !isStopped && isSameSession(),
    letGo,
    cancel,
    isStopped: () => isStopped,
    /** Before its next part, since the operator has sent a later one: the same again, or something else. */
    stop(isSame: boolean) {
      isStopped = true
      isSentAgain = isSame
    },
    step,
    follow: (write: Open) => void ownWrites.add(write),
    begin: (part: string | undefined) => setEnding(part, 'unanswered'),
    note(part: string | undefined, ending: Ending) {
      setEnding(part, ending)
      if (ending === 'done') isCut = isRefused = false
      else isUntold ||= !hasScreen()
    },
    /** Something is missing for the next part. */
    cut() {
      isCut = true
      isUntold ||= !hasScreen()
    },
    /** Its outcome is told elsewhere, or was by the operator. */
    hush: () => void (isTold = true),
    /** What the screen shows may have changed. */
    refused: () => void (isRefused = true),
    isRefused: () => isRefused,
    /** What the screen does once it waits no longer for the write that is under way. */
    reload: undefined as (() => unknown) | undefined,
    end,
  }
}
