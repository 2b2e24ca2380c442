import { verdictOf } from '@tillora/common/respuesta'
import { shallowReactive } from 'vue'
import { watchSession } from '@/js/common/session'
import { isSameUser, useAppConfigStore } from '@/js/stores/appConfig'
import { refusalOrThrow, tellArrivedTwice, tellLateRefusal, tellLateSuccess, wasNotDone } from './failures'
import {
  add,
  close,
  overlap,
  screens,
  takeAsSeen,
  takeAsUnaware,
  type Open,
  type Screen,
  type Subjects,
  type Work,
} from './openWrites'

/** For a write that creates a record, or moves or books a quantity: done twice, it would count twice. */
export interface Counts<Sent = unknown, Reply = unknown> {
  /** With the write's `subject` this is its place: what it is entered for, never what is in it. */
  as: Work
  /** What is sent, in the operator's words. */
  what: string
  /** The same as plain data. The call and `onDone` are given a copy. */
  sent: Sent
  /** The ERP has it: take exactly this off the screen, nothing that came since. No reply after "Ya está hecho". */
  onDone: (sent: Sent, reply?: Reply) => unknown
  /** The screen's `reload` takes away whatever could send it again, and gives true once it has. */
  shownByReload?: true
  /** In place of the usual question: looks it up first, or has other answers. */
  decide?: (earlier: Open<Sent>) => Promise<'done' | { send: Sent } | undefined>
}

/** Whatever is sent and answered. */
export interface AnyCounts extends Pick<Counts, 'as' | 'what' | 'sent' | 'shownByReload'> {
  onDone: (sent: never, reply?: never) => unknown
  decide?: (earlier: Open<never>) => Promise<'done' | { send: unknown } | undefined>
}

export type FollowedWrite = ReturnType<typeof followWrite>

export const isAccepted = (reply: unknown) => verdictOf(reply)?.Valor !== false

const plainCopy = <Value>(value: Value): Value =>
  value === undefined ? value : JSON.parse(JSON.stringify(value))

/** Puts a write on the list, and follows it to its outcome, whoever still waits for that. */
export function followWrite(
  subjects: Subjects,
  sender: Screen,
  counts?: AnyCounts,
  /** An operation: its outcome is not that of one request. */
  inSteps?: 'inSteps',
) {
  const { as, what } = counts ?? {}
  const sent = plainCopy(counts?.sent)
  const userNow = () => as && useAppConfigStore().userLoginData?.UserName
  const user = userNow()
  const write: Open = shallowReactive({
    ...{ as, subjects, what, sent, user, sender },
    at: Date.now(),
    stage: 'waiting',
  })
  const foundHere = new Set(screens)
  const isSameSession = watchSession()
  add(write)

  /** A reload that begins once the request has ended may show what a verdict would tell. */
  async function reloadFor(screen: Screen, reload: () => unknown = screen.reload) {
    const { stage } = write
    const isShown = (await reload()) === true && !!counts?.shownByReload
    if (isShown && stage === 'unanswered') close(write)
    if (isShown && stage === 'done') takeAsSeen(write, screen)
    return isShown
  }

  /** Only this shows its sender that it was done after all: until then the same may stand there once more. */
  async function showLate() {
    if (!(await reloadFor(sender)) && counts?.shownByReload && !write.answer) takeAsUnaware(write, sender)
  }

  /** The outcome that nobody has waited for. */
  async function tellLate(isDone: boolean | undefined, isLate: boolean, reply: unknown) {
    if (isDone === false) return reply && write.answer !== 'again' && tellLateRefusal(reply, what)
    if (!isDone || !isLate || write.answer === 'done') return
    if (write.answer) return tellArrivedTwice(what)
    if (isSameUser(user, userNow())) await counts?.onDone(sent as never, reply as never)
    tellLateSuccess(what)
  }

  /** `isDone` as the ERP has said; undefined when there is no answer. */
  async function end(isDone: boolean | undefined, reply?: unknown) {
    const isLate = write.stage === 'givenUp'
    const isUnseen = isLate || sender.isLeft()
    // In time the sender sees to itself, and to the screens that it found here.
    const others = [...screens].filter(
      screen => (isUnseen || !foundHere.has(screen)) && overlap(screen.shows(), subjects),
    )
    const unaware = others.filter(screen => screen !== sender)
    const mayRepeat = as && !write.answer && (isDone === undefined || (isDone && isUnseen && unaware.length))
    write.stage = isDone === undefined ? 'unanswered' : 'done'
    if (!mayRepeat) close(write)
    else if (isDone) write.unaware = new Map(unaware.map(screen => [screen, true]))

    if (as ? isUnseen : isLate && isSameSession()) await tellLate(isDone, isLate, reply)
    for (const screen of others) void (screen === sender && isDone ? showLate() : reloadFor(screen))
  }

  function follow<Reply>(call: () => Promise<Reply>) {
    const request = (async () => call())().catch(refusalOrThrow<Reply>)
    const endAlone = inSteps ? async () => write.stage === 'givenUp' && end(undefined) : end
    void request.then(
      reply => endAlone(isAccepted(reply), reply),
      error => endAlone(wasNotDone(error) ? false : undefined),
    )
    return request
  }

  return {
    sent,
    follow,
    reloadFor,
    giveUp: () => void (write.stage = 'givenUp'),
    /** Once all steps of an operation are over. */
    async endWhole(isDone: boolean | undefined) {
      if (write.stage !== 'waiting') return
      await end(isDone)
      if (isDone) await counts?.onDone(sent as never)
    },
  }
}
