import {
  computed,
  getCurrentScope,
  onScopeDispose,
  shallowReactive,
  toValue,
  type MaybeRefOrGetter,
} from 'vue'
import type { Envelope, Respuesta, Verdict } from '@tillora/common/respuesta'
import type { Call } from '@/js/common/erp/attempt'
import { tellStillWaiting } from '@/js/common/erp/lateOutcomes'
import { settleEarlier, type AnyCounts, type Counts } from '@/js/common/erp/settleEarlier'
import { runTap, type Run } from '@/js/common/erp/runTap'
import {
  earlierThan,
  hasSent,
  overlap,
  waitingAt,
  watchTaps,
  type Screen,
  type Subjects,
} from '@/js/common/erp/taps'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { cardPutDown } from '@/js/common/heldCard'
import { watchPageInFront } from '@/js/common/pageStack'
import { connectivity } from '@/js/device/connectivity'
import { t } from '@/js/i18n'
import type { Repeatable } from '@/js/services/once'
import { logError } from '@/js/utils/log'
import { sleep } from '@/js/utils/sleep'
import { stepsOf, type NoEnvelope, type Writes, type WriteOptions } from './erpSteps'
import { useErpReads, type Judged, type Refusable } from './useErpReads'

export type { WriteOptions } from './erpSteps'
export { isErpCallOpen, type ReadOptions } from '@/js/common/erp/attempt'
export * from '@/js/common/erp/failures'
export * from '@/js/common/erp/lateOutcomes'
export { newEntry, type Counts } from '@/js/common/erp/settleEarlier'
export { isLocked, openWrites, unansweredWrites, type Subject, type Tap } from '@/js/common/erp/taps'

interface ScreenOptions {
  /** What the screen shows. Its writes lock that for every page while they are waited for, also when this one is left. */
  subject?: MaybeRefOrGetter<Subjects>
  /**
   * Reads again what the screen shows: after a refusal or a missing reply, and after another page's write that nobody
   * waited for or that began before this page.
   */
  reload?: () => unknown
}

interface TapOptions {
  /** In place of what the screen shows. */
  subject?: Subjects
  /** In place of the screen's, after a missing reply. */
  reload?: () => unknown
}
/** Names it when its outcome is told later. Null for one that only reads. */
type Named = TapOptions & { what: string | null; counts?: undefined }
/** The work gives true or false where it knows better than the last reply, and undefined when in doubt. */
type Counted<Sent, Reply> = TapOptions & { what?: undefined; counts: Counts<Sent, Reply> }

/** How a tap has gone. `notBegun`: another one is waited for, and that is told. `unsent`: cancelled, or offline. */
export interface Outcome<Result> {
  how: 'notBegun' | 'unsent' | 'refused' | 'unanswered' | 'done'
  result?: Result
}
interface Begun<Result> {
  released: Promise<void>
  ended: Promise<Outcome<Result>>
}

export type ErpCall = ReturnType<typeof useErpCall>

/** The calls of one tap. With `true` for work that only a tap that `counts` may do. */
export type ErpSteps<Counted extends boolean = boolean> = ReturnType<typeof stepsOf<Counted>>

/**
 * The server calls of one screen: under the preloader, one tap at a time, and no failure left untold. What has been
 * tapped runs on to its end, also when nobody waits for it any more. Each call gives undefined when there is nothing
 * to go on with.
 */
export function useErpCall({ subject: shown, reload }: ScreenOptions = {}) {
  const running = shallowReactive(new Set<Run>())
  /** What may have changed, until the screen has loaded again: other places, such as another pallet's, are free. */
  const outdated = shallowReactive(new Set<{ subjects: Subjects }>())
  const { takeTurn, failedAt, ...reads } = useErpReads()
  const isInFront = watchPageInFront()
  let isLeft = false
  let loadedAt = Date.now()

  async function loadAgain(subjects: Subjects, load = reload) {
    if (!load || isLeft) return
    await cardPutDown()
    const changed = { subjects }
    const begunAt = Date.now()
    if (subjects) outdated.add(changed)
    try {
      await load()
      if (failedAt() < begunAt) loadedAt = begunAt
    } finally {
      outdated.delete(changed)
    }
  }

  const screen: Screen = {
    shows: () => toValue(shown),
    isInFront: () => !isLeft && isInFront(),
    reload: loadAgain,
    loadedAt: () => (reload ? loadedAt : Date.now()),
  }
  if (getCurrentScope()) {
    onScopeDispose(() => (isLeft = true))
    onScopeDispose(watchTaps(screen))
  }

  const isTaken = (subject: Subjects) =>
    running.size > 0 || [...outdated].some(({ subjects }) => overlap(subjects, subject))

  /**
   * Sets a tap going. `released`: the screen waits no longer. `ended`: how it went in the end, also when nobody waits.
   */
  function begin<Result>(work: (erp: ErpSteps) => Promise<Result>, options: Named): Begun<Result>
  function begin<Result, Sent>(
    work: (erp: ErpSteps<true>, sent: Sent) => Promise<Result>,
    options: Counted<Sent, Result>,
  ): Begun<Result>
  function begin<Result, Sent>(
    work: (erp: ErpSteps<true>, sent: Sent) => Promise<Result>,
    { what, subject = screen.shows(), counts, reload: ownReload }: Named | Counted<Sent, Result>,
  ): Begun<Result> {
    const waiting = waitingAt(subject)
    if (waiting || isTaken(subject)) {
      tellStillWaiting(waiting?.what)
      return { released: Promise.resolve(), ended: Promise.resolve({ how: 'notBegun' }) }
    }
    const run = runTap(screen, what ?? counts?.what ?? '', subject, counts)
    running.add(run)
    void run.released.then(() => {
      running.delete(run)
      if (hasSent(run.tap)) void loadAgain(subject, ownReload)
    })

    async function carryOut(): Promise<Outcome<Result>> {
      let result: Result | undefined
      let isSent: boolean | undefined = false
      const steps = stepsOf(run, screen, takeTurn)
      try {
        // Mostly without an await: a reading's request then leaves before the screen is drawn anew.
        isSent = !earlierThan(run.tap).length || (await settleEarlier(run.tap, screen, counts as AnyCounts))
        if (isSent) result = await work(steps, run.tap.sent as Sent)
        else if (isSent === undefined) run.cut()
      } catch (error) {
        run.cut({ isTold: false })
        if (!run.tap.what) BkNotification.Failure(t('common.notLoaded'))
        if (run.isAwaited()) throw error
        logError(error)
      } finally {
        const isDone = await run.end(isSent ? result : false)
        const endings = Object.values(run.tap.endings)
        const isAsMeant = !endings.length || (isDone && endings.every(ending => ending === 'done'))
        // Writes need not wait for what a refusal brings; without a reply nobody knows what is there. Without a network
        // a reload would only take away what is shown.
        if (run.isAwaited() && isDone === undefined) await loadAgain(subject, ownReload)
        else if (run.isAwaited() && !isAsMeant && (hasSent(run.tap) || connectivity.isOnline()))
          void loadAgain(null)
        running.delete(run)
      }
      return { how: hasSent(run.tap) ? (run.tap.stage as 'done') : 'unsent', result }
    }
    return { released: run.released, ended: carryOut() }
  }

  /**
   * Checks, questions and writes that belong together. Meanwhile no other write of this screen starts: the
   * preloader stops taps, but not a scanner, an NFC tag or the back key. Gives the result to a screen that still
   * waits, else undefined at once.
   */
  const operation = (async (...tap: Parameters<typeof begin>) => {
    const { released, ended } = begin(...tap)
    return (await Promise.race([released, ended]))?.result
  }) as Operation

  /** One write as a tap of its own. */
  const alone =
    (kind: keyof Writes) =>
    (call: (sent: unknown) => unknown, { subject, reload, counts, what, ...options }: LoneOptions) => {
      const send = (steps: ErpSteps, sent?: unknown) => (steps[kind] as AnyWrite)(() => call(sent), options)
      return counts
        ? operation(send, { subject, reload, counts })
        : operation(send, { subject, reload, what: what! })
    }
  const writes = { write: alone('write'), writeReply: alone('writeReply'), writeAction: alone('writeAction') }

  return {
    busy: computed(() => running.size > 0 || outdated.size > 0),
    ...reads,
    begin,
    operation,
    ...(writes as unknown as LoneWrites),
    /** Beside whatever else is done: it holds neither the screen nor a place. */
    async print<Reply>(call: Call<Reply>, { what, preloader, isPlain, ...options }: PrintOptions) {
      BkNotification.Toast((preloader ?? t('common.printing')) || null) // Else it is tapped again, and prints two.
      const run = runTap(screen, what, null)
      const steps = stepsOf(run, screen, takeTurn)
      const send = (isPlain ? steps.write : steps.writeAction) as AnyWrite
      const reply = await send(call, { ...options, preloader: false })
      await run.end(reply)
      return !!reply
    },
    /**
     * The screen waits no longer for what is under way: something else is to go ahead, once this has ended. It runs on,
     * and tells its end. If anything was sent, the screen loads again at once.
     */
    async letGo() {
      for (const run of running) run.letGo({ isQuiet: true })
      await sleep(0) // Until the callers have returned.
    },
    /** Reads again what the screen shows, after a refusal that may mean that it has changed. Writes need not wait for it. */
    reload: () => void (isLeft || reload?.()),
  }
}

type PrintOptions = WriteOptions &
  Refusable<Respuesta> & { what: string; /** No envelope. */ isPlain?: boolean }
type AnyWrite = (call: () => unknown, options: WriteOptions) => Promise<unknown>
type LoneOptions = TapOptions & WriteOptions & { counts?: Counts<unknown, unknown> }

/** With `counts`, else named, and then not for what counts at each call. */
type Lone<Options, Sent, Result> = TapOptions & Options & { counts: Counts<Sent, Result> }
type LoneNamed<Options> = TapOptions & Options & { what: string }

interface Operation {
  <Result>(work: (erp: ErpSteps) => Promise<Result>, options: Named): Promise<Result | undefined>
  <Result, Sent>(
    work: (erp: ErpSteps<true>, sent: Sent) => Promise<Result>,
    options: Counted<Sent, Result>,
  ): Promise<Result | undefined>
}

interface LoneWrites {
  write<Reply, Sent>(
    call: (sent: Sent) => Promise<Reply>,
    options: Lone<WriteOptions & Refusable<Respuesta>, Sent, { reply: Reply }>,
  ): Promise<{ reply: Reply } | undefined>
  write<Reply>(
    call: Call<Reply> & NoEnvelope<Reply> & Repeatable<Reply>,
    options: LoneNamed<WriteOptions & Refusable<Respuesta>>,
  ): Promise<{ reply: Reply } | undefined>

  writeReply<Reply extends Envelope, Sent>(
    call: (sent: Sent) => Promise<Reply>,
    options: Lone<WriteOptions, Sent, Judged<Reply>>,
  ): Promise<Judged<Reply> | undefined>
  writeReply<Reply extends Envelope>(
    call: Call<Reply> & Repeatable<Reply>,
    options: LoneNamed<WriteOptions>,
  ): Promise<Judged<Reply> | undefined>

  writeAction<Reply extends Envelope, Sent>(
    call: (sent: Sent) => Promise<Reply>,
    options: Lone<WriteOptions & Refusable<Verdict<Reply>>, Sent, Judged<Reply>>,
  ): Promise<Judged<Reply> | undefined>
  writeAction<Reply extends Envelope>(
    call: Call<Reply> & Repeatable<Reply>,
    options: LoneNamed<WriteOptions & Refusable<Verdict<Reply>>>,
  ): Promise<Judged<Reply> | undefined>
}
