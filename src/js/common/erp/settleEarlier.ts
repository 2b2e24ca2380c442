import { askDialog } from '@/js/common/feedback/BKNotificationSupport'
import { t } from '@/js/i18n'
import { sentBy, tellNotSent, tellNotSentAgain } from './lateOutcomes'
import { close, earlierThan, overtakenBy, type Screen, type Tap, type Work } from './taps'

/** For a write that creates a record, or moves or books a quantity: done twice, it would count twice. */
export interface Counts<Sent = unknown, Result = unknown> {
  /** With its `subject` this is its place, such as the boxes of one pallet, whatever is entered there. */
  as: Work
  /** What is sent, in the operator's words. */
  what: string
  /** The same as plain data. The work and `onDone` are given a copy. */
  sent: Sent
  /**
   * A key for each entry, made when it was entered (`newEntry`) and kept when it is edited. It tells what the ERP
   * may already have from what was entered later.
   */
  entries?: string[]
  /**
   * The ERP has it: take exactly this off the screen, and nothing that was entered since. After a lost reply the
   * result is missing, or a bare envelope.
   */
  onDone: (sent: Sent, result?: Result) => unknown
  /**
   * After a lost reply, and before the next write at that place: loads the screen again, and gives whether the ERP
   * has it. Undefined when only the operator can tell; the next write then asks.
   */
  look?: (sent: Sent) => Promise<boolean | undefined>
  /** Further answers to the question that the next write asks. */
  others?: (earlier: Sent) => Answer<Sent>[]
}

/** `Counts`, whatever is sent and answered. */
export interface AnyCounts extends Pick<Counts, 'as' | 'what' | 'sent' | 'entries'> {
  onDone: (sent: never, result?: never) => unknown
  look?: (sent: never) => Promise<boolean | undefined>
  others?: (earlier: never) => Answer<unknown>[]
}

interface Answer<Sent> {
  text: string
  send: Sent
}

/** In a browser `randomUUID` is there for https alone. */
export const newEntry = () => `${Date.now()}-${crypto.getRandomValues(new Uint32Array(2)).join('')}`

/** Whether the next write repeats the earlier one. Undefined when only the operator knows. */
export function isSame(earlier: Tap, { as, what, entries }: Tap) {
  if (as !== earlier.as) return false
  if (!as) return what === earlier.what
  if (!entries || !earlier.entries) return
  if (entries.some(entry => earlier.entries!.includes(entry))) return true
  return what === earlier.what ? undefined : false
}

/** The tap and the earlier ones that it repeated: who says that it is done means them, too. */
const withRepeated = (tap: Tap): Tap[] => [
  tap,
  ...overtakenBy(tap)
    .filter(earlier => isSame(earlier, tap) !== false)
    .flatMap(withRepeated),
]

const OUTCOMES = {
  givenUp: 'common.unconfirmed.mayArrive',
  unanswered: 'common.unconfirmed.noReply',
  done: 'common.unconfirmed.recorded',
}

/** Gives the answer's value. Undefined for "cancel", and when the earlier reply closes the question. */
async function ask<Value>(earlier: Tap, answers: [text: string, value: Value][], outcome?: string) {
  const { stage } = earlier
  const question = {
    title: t('common.unconfirmed.title'),
    text: `${sentBy(earlier)}\n${earlier.what}\n\n${outcome ?? t(OUTCOMES[stage as 'done'])}`,
    vertical: true,
    buttons: [{ text: t('common.cancel') }, ...answers.map(([text]) => ({ text }))],
  }
  const pressed = (await askDialog(question, () => earlier.stage !== stage)) ?? 0
  return answers[pressed - 1]?.[1]
}

/**
 * `done`: the ERP has the earlier one, and this is sent only if it is something else. `another`: this reads the same,
 * but is sent, too.
 */
type Decision = 'done' | 'another' | { send: unknown } | undefined

/** Asks whether the ERP has the earlier one by now, or the part of it that was missing. */
async function lookAgain({ missing, what, sent }: Tap, counts?: AnyCounts) {
  const isThere = await missing?.look()
  if (isThere !== undefined) return { part: missing!.part, isThere }
  return { part: what, isThere: await counts?.look?.(sent as never) }
}

async function askAbout(earlier: Tap, next: Tap, counts?: AnyCounts): Promise<Decision> {
  const send = { send: next.sent }
  if (!next.as || next.as !== earlier.as)
    return ask(earlier, [[t('common.unconfirmed.sendAnyway'), send]], t('common.unconfirmed.stillRuns'))

  const canLook = earlier.stage === 'unanswered' && (earlier.missing || counts?.look)
  const { part = '', isThere } = canLook ? await lookAgain(earlier, counts) : {}
  if (isThere === false) return send
  if (isThere && part === earlier.what) return 'done'
  const isRecorded = earlier.stage === 'done'
  const isRepeated = isSame(earlier, next)
  const isOther = isRecorded || isRepeated === false
  return ask<Decision>(
    earlier,
    [
      [t('common.unconfirmed.done'), 'done'],
      [t(isOther ? 'common.unconfirmed.isAnother' : 'common.unconfirmed.sendAgain'), send],
      ...(!isRecorded && isRepeated === undefined
        ? [[t('common.unconfirmed.doneAndAnother'), 'another'] as [string, Decision]]
        : []),
      ...(counts?.others?.(earlier.sent as never) ?? []).map(({ text, send }): [string, Decision] => [
        text,
        { send },
      ]),
    ],
    isThere && t('common.unconfirmed.lateSuccess', { what: part }),
  )
}

/**
 * Before a tap goes to work: settles the earlier ones at its place, by asking about them or by the replies that come
 * meanwhile. Gives whether it is to be sent, and undefined when nobody is there to say.
 */
export async function settleEarlier(next: Tap, asker: Screen, counts?: AnyCounts) {
  /** The earlier taps that are decided, with their stage then: if a reply changes it, they are open again. */
  const answered = new Map<Tap, Tap['stage']>()
  const isInTheWay = (earlier: Tap) =>
    answered.get(earlier) !== earlier.stage && !(earlier.stage === 'done' && isSame(earlier, next) === false)

  /** `isUnsure`: both read the same, and only the operator knows whether they are. */
  function tellRepeated(earlier: Tap, isUnsure: boolean) {
    if (earlier.missing || counts?.look) asker.reload(next.subjects) // What the screen shows is from before.
    if (next.what !== earlier.what) tellNotSent(next.what)
    else if (isUnsure) tellNotSentAgain(next.what)
    return false
  }

  for (;;) {
    const earlier = [...answered.keys(), ...earlierThan(next)].find(isInTheWay)
    if (!earlier) break
    const { stage } = earlier
    const isRepeated = isSame(earlier, next)
    if (!answered.has(earlier)) {
      if (!asker.isInFront()) return
      const decision = await askAbout(earlier, next, counts)
      if (!decision && earlier.stage === stage) return false
      if (typeof decision === 'object') {
        next.sent = decision.send
        answered.set(earlier, stage)
        continue
      }
      if (decision) {
        close(...withRepeated(earlier))
        // It was entered anew and reads the same. Left on the screen, the next tap would send it.
        const isEnteredAnew = decision === 'done' && !!next.entries && isRepeated === undefined
        await counts?.onDone((isEnteredAnew ? next.sent : earlier.sent) as never)
        if (decision === 'another' || isRepeated === false) continue
        return tellRepeated(earlier, isRepeated === undefined)
      }
    }
    // The earlier one's reply has come.
    answered.delete(earlier)
    if (earlier.stage === 'unanswered') continue
    answered.set(earlier, earlier.stage)
    const isAnother = async () => !!(await ask(earlier, [[t('common.unconfirmed.isAnother'), true]]))
    if (earlier.stage === 'done' && (isRepeated ?? !(await isAnother())))
      return tellRepeated(earlier, !next.as)
  }

  for (const [earlier, stage] of answered)
    if (stage === 'givenUp') earlier.overtakenBy = next
    else close(earlier)
  return true
}
