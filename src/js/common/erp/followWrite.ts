import { verdictOf } from '@tillora/common/respuesta'
import { shallowReactive } from 'vue'
import { isSameUser, useAppConfigStore } from '@/js/stores/appConfig'
import { tellArrivedTwice, tellNotSent, tellOvertaken } from './lateOutcomes'
import type { Job } from './job'
import {
  add,
  close,
  overlap,
  screens,
  store,
  takeAsSeen,
  takeAsUnaware,
  type Open,
  type Screen,
  type Subjects,
  type Work,
} from './openWrites'

/** What the operator says of an earlier write. */
type Decision<Sent> = Promise<'done' | { send: Sent } | undefined>

/** For a write that creates a record, or moves or books a quantity: done twice, it would count twice. */
export interface Counts<Sent = unknown, Reply = unknown> {
  /** With the write's `subject` this is its place: what it is entered for, never what is in it. */
  as: Work
  /** What is sent, in the operator's words. */
  what: string
  /** The same as plain data. The call and `onDone` are given a copy. */
  sent: Sent
  /**
   * A key for each entry that is sent, given when that was entered (`newEntry`): editing keeps it, entering anew gives
   * another. So what was entered later is told from what the ERP already has.
   */
  entries?: string[]
  /** The ERP has it: take exactly this off the screen, nothing that came since. No reply after "Ya está hecho". */
  onDone: (sent: Sent, reply?: Reply) => unknown
  /** The screen's `reload` takes away whatever could send it again, and gives true once it has. */
  shownByReload?: true
  /** In place of the usual question, which it may put too: looks it up first, or has other answers. */
  decide?: (earlier: Open<Sent>, askAsUsual: () => Decision<never>) => Decision<Sent>
}

/** Whatever is sent and answered. */
export interface AnyCounts extends Pick<Counts, 'as' | 'what' | 'sent' | 'entries' | 'shownByReload'> {
  onDone: (sent: never, reply?: never) => unknown
  decide?: (earlier: Open<never>, askAsUsual: () => Decision<never>) => Decision<unknown>
}

/** In a browser `randomUUID` is there for https alone. */
export const newEntry = () => `${Date.now()}-${crypto.getRandomValues(new Uint32Array(2)).join('')}`

export const isAccepted = (reply: unknown) => verdictOf(reply)?.Valor !== false

const plainCopy = <Value>(value: Value): Value =>
  value === undefined ? value : JSON.parse(JSON.stringify(value))

/** Puts a write, or a whole operation, on the list until somebody has seen its outcome. */
export function followWrite(
  job: Job,
  subjects: Subjects,
  sender: Screen,
  { what, ...counts }: Partial<AnyCounts>,
  endings?: Open['endings'],
) {
  const { as, entries } = counts
  const sent = plainCopy(counts.sent)
  const userNow = () => what && useAppConfigStore().userLoginData?.UserName
  const user = userNow()
  const write: Open = shallowReactive({
    ...{ as, subjects, what, sent, entries, user, sender, job, endings },
    at: Date.now(),
    stage: job.isAwaited() ? (endings ? 'asking' : 'waiting') : 'givenUp',
  })
  const foundHere = new Set(screens)
  add(write)
  job.follow(write)

  /** A reload that begins once the request has ended may show what a verdict would tell. */
  async function reloadFor(screen: Screen, reload: () => unknown = () => screen.reload(subjects)) {
    const { stage } = write
    const isShown = (await reload()) === true && !!counts.shownByReload
    if (isShown && stage === 'unanswered') close(write)
    if (isShown && stage === 'done') takeAsSeen(write, screen)
    return isShown
  }

  /** Only this shows its sender that it was done after all: until then the same may stand there once more. */
  async function showLate() {
    if (!(await reloadFor(sender)) && counts.shownByReload && !write.answer) takeAsUnaware(write, sender)
  }

  /** `isDone` as the ERP has said; undefined when there is no answer. */
  async function end(isDone: boolean | undefined, reply?: unknown) {
    const { next } = write
    // The next one still reads what it builds on: this reply is in time, whatever was answered.
    if (isDone && next && !next.hasSent()) {
      if (write.answer === 'again') {
        next.stop(true)
        if (next.what !== what) tellNotSent(next.what)
      }
      write.answer = undefined
    }
    const isLate = !job.isAwaited()
    const isUnseen = isLate || sender.isLeft()
    // In time the sender sees to itself, and to the screens that it found here.
    const others = [...screens].filter(
      screen => (isUnseen || !foundHere.has(screen)) && overlap(screen.shows(), subjects),
    )
    const unaware = others.filter(screen => screen !== sender)
    const mayRepeat = as && !write.answer && (isDone === undefined || (isDone && isUnseen && unaware.length))
    write.isDone = isDone
    write.stage = isDone === undefined ? 'unanswered' : 'done'
    if (!mayRepeat) close(write)
    else if (!isDone) store()
    else write.unaware = new Map(unaware.map(screen => [screen, true]))

    if (isDone && write.answer === 'again') tellArrivedTwice(what)
    if (isDone && write.answer === 'another') tellOvertaken(what)
    if (isDone && !write.answer && isSameUser(user, userNow()))
      await counts.onDone?.(sent as never, reply as never)
    for (const screen of others) void (screen === sender && isDone ? showLate() : reloadFor(screen))
  }

  /** It is over, and so is any question about it. */
  function drop(isDone?: boolean) {
    write.isDone = isDone
    write.stage = 'done'
    close(write)
  }

  return { write, end, reloadFor, drop }
}
