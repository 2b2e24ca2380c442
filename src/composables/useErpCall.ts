import {
  computed,
  getCurrentScope,
  onScopeDispose,
  ref,
  shallowReactive,
  toValue,
  type MaybeRefOrGetter,
} from 'vue'
import { tellStillWaiting } from '@/js/common/erp/lateOutcomes'
import { followWrite, type AnyCounts, type Counts } from '@/js/common/erp/followWrite'
import { startJob, type Job } from '@/js/common/erp/job'
import { overlap, waitingAt, watchWrites, type Screen, type Subjects } from '@/js/common/erp/openWrites'
import { settleEarlier } from '@/js/common/erp/settleEarlier'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { cardPutDown } from '@/js/common/heldCard'
import { watchPageInFront } from '@/js/common/pageStack'
import { watchSession } from '@/js/common/session'
import { t } from '@/js/i18n'
import { logError } from '@/js/utils/log'
import { sleep } from '@/js/utils/sleep'
import { stepsOf, type SendOptions, type Writes } from './erpSteps'
import { useErpReads } from './useErpReads'

export type { WriteOptions } from './erpSteps'
export { isErpCallOpen, type ReadOptions } from '@/js/common/erp/attempt'
export * from '@/js/common/erp/failures'
export * from '@/js/common/erp/lateOutcomes'
export { newEntry, type Counts } from '@/js/common/erp/followWrite'
export { isLocked, openWrites, type Open, type Subject } from '@/js/common/erp/openWrites'
export { askIfDone } from '@/js/common/erp/settleEarlier'

interface ScreenOptions {
  /** What the screen shows. Its writes lock that for every page while they are waited for, also when this one is left. */
  subject?: MaybeRefOrGetter<Subjects>
  /** Reads again what the screen shows: after a refusal or a missing reply, and when another page has changed it. */
  reload?: () => unknown
}

type OperationOptions<Sent> = {
  subject?: Subjects
} & (
  | {
      /** Names it when its outcome is told later. Null for one that only reads. */
      what: string | null
      counts?: undefined
      reload?: undefined
    }
  | {
      what?: undefined
      /** For writes that only count together: the work gives false when it was not done, and undefined when in doubt. */
      counts: Counts<Sent, never>
      /** In place of the screen's, when it is in doubt. */
      reload?: () => unknown
    }
)

export type ErpCall = ReturnType<typeof useErpCall>

/** The calls of one `operation`. */
export type ErpSteps = ReturnType<typeof stepsOf>

/**
 * The server calls of one screen: under the preloader, one operation at a time, and no failure left untold. What has
 * been tapped runs on to its end, also when nobody waits for it any more. Each call gives undefined when there is
 * nothing to go on with.
 */
export function useErpCall({ subject: shown, reload }: ScreenOptions = {}) {
  const running = ref(0)
  const { takeTurn, ...reads } = useErpReads()
  const jobs = new Set<Job>()
  let isLeft = false

  async function whileBusy<Result>(work: () => Result) {
    running.value++
    try {
      return await work()
    } finally {
      running.value--
    }
  }

  /** What has changed, until the screen has loaded again: other places, such as another pallet's, are free. */
  const outdated = shallowReactive(new Set<{ subjects: Subjects }>())

  async function whileOutdated<Result>(subjects: Subjects, load: () => Result) {
    await cardPutDown()
    const changed = { subjects }
    outdated.add(changed)
    try {
      return await load()
    } finally {
      outdated.delete(changed)
    }
  }

  const isTaken = (subject: Subjects) =>
    running.value > 0 || [...outdated].some(({ subjects }) => !subjects || overlap(subjects, subject))

  const screen: Screen = {
    shows: () => toValue(shown),
    isLeft: () => isLeft,
    isInFront: watchPageInFront(),
    reload: subjects => reload && whileOutdated(subjects, reload),
  }
  const around = { screen, reload, takeTurn }
  if (getCurrentScope()) {
    onScopeDispose(watchWrites(screen))
    onScopeDispose(() => (isLeft = true))
  }

  /** Gives the result to a screen that still waits, else undefined at once. */
  async function begin<Result>(job: Job, subject: Subjects, work: () => Promise<Result>) {
    const isSameSession = watchSession()
    jobs.add(job)
    async function run() {
      try {
        return await work()
      } catch (error) {
        if (job.isAwaited()) throw error
        job.cut()
        logError(error)
      } finally {
        jobs.delete(job)
        job.end()
        if (job.isRefused() && job.isAwaited() && !isLeft) void cardPutDown().then(reload)
      }
    }
    const result = await Promise.race([run(), job.released])
    if (job.isAwaited()) return result as Result
    if (job.reload && !isLeft && isSameSession()) void whileOutdated(subject, job.reload)
  }

  /**
   * Checks, questions and writes that belong together. Meanwhile no other write of this screen starts: the
   * preloader stops taps, but not a scanner, an NFC tag or the back key.
   */
  async function operation<Result, Sent = undefined>(
    work: (erp: ErpSteps, sent: Sent) => Promise<Result>,
    { what, subject = screen.shows(), counts, reload: ownReload }: OperationOptions<Sent>,
  ): Promise<Result | undefined> {
    const waiting = waitingAt(subject)
    if (waiting || isTaken(subject)) return tellStillWaiting(waiting?.what)
    const job = startJob(screen, what ?? counts?.what, true)
    return whileBusy(() =>
      begin(job, subject, async () => {
        const next = counts ? await settleEarlier(subject, screen, job, counts) : { sent: undefined }
        if (next === 'done' && counts?.shownByReload) job.refused()
        if (!next || next === 'done') return void job.cancel()
        const { end, drop, reloadFor } = job.what
          ? followWrite(job, subject, screen, { ...counts, ...next, what: job.what }, job.endings)
          : { end() {}, drop() {}, reloadFor() {} }
        let result: Result | undefined
        try {
          result = await work(
            stepsOf(job, { ...around, subject, reloadsAtEnd: counts?.shownByReload }),
            next.sent as Sent,
          )
        } finally {
          const isDone = result === undefined && !job.isRefused() ? undefined : !!result
          if (counts && job.hasLeftDevice()) await end(isDone)
          else drop(isDone)
          if (counts?.shownByReload && isDone === undefined && job.hasSent() && job.isAwaited())
            await reloadFor(screen, ownReload)
        }
        return result
      }),
    )
  }

  /** One write as an operation of its own. */
  const alone = (kind: keyof Writes<true>) => async (call: never, options: SendOptions) => {
    const { subject = screen.shows(), counts, preloader, isAside } = options
    const what = options.what ?? (counts as AnyCounts | undefined)?.what
    const send = (options: SendOptions) => {
      const job = startJob(screen, what)
      return begin(job, subject, () =>
        (stepsOf(job, { ...around, subject })[kind] as ErpSteps['write'])(call, options as never),
      )
    }
    if (isAside) {
      BkNotification.Toast((preloader ?? t('common.printing')) || null) // Else it is tapped again, and prints two.
      return send({ ...options, subject: null, preloader: false })
    }
    const waiting = waitingAt(subject)
    if (waiting || isTaken(subject)) return tellStillWaiting(waiting?.what)
    return whileBusy(() => send(options))
  }
  const writes = { write: alone('write'), writeReply: alone('writeReply'), writeAction: alone('writeAction') }

  return {
    busy: computed(() => running.value > 0 || outdated.size > 0),
    ...reads,
    operation,
    ...(writes as Writes<true>),
    /**
     * The screen waits no longer for what is under way: something else is to go ahead, once this has ended. It runs on,
     * and tells its end. The screen loads again only then.
     */
    async letGo() {
      for (const job of jobs) {
        job.reload = undefined
        job.letGo({ isQuiet: true })
      }
      await sleep(0) // Until the callers have returned.
    },
    /** Reads again what the screen shows, after a refusal that may mean that it has changed. Writes need not wait for it. */
    reload: () => void (isLeft || reload?.()),
  }
}
