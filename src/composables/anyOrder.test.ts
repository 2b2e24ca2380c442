// Plays random orders of events, and checks what the operator relies on: what fails is told, nothing is sent again
// unasked, nothing entered is lost, nothing untrue is said. A fault comes with the fewest events that lead to it.
// For a longer run, of other orders: RUNS=20000 SEED=2 npx vitest run anyOrder
import type { Respuesta } from '@tillora/common/respuesta'
import { expect, it, vi } from 'vitest'
import { dropOpenWrites } from '@/js/common/erp/taps'
import { askDialog, BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { answerDialog, dropDialogs, shownDialog } from '@/js/common/feedback/dialogs'
import { dropToasts } from '@/js/common/feedback/toasts'
import { mountPages } from '@/js/common/mountPages'
import { endSession } from '@/js/common/session'
import { t } from '@/js/i18n'
import { sleep } from '@/js/utils/sleep'
import { tellUnseenWork, useErpCall, type ErpCall, type ErpSteps } from './useErpCall'

/** "box" and "plan" are entered in the form, and count at each call. Only "plan" can be looked for in the ERP. */
const KINDS = ['box', 'plan', 'box', 'plan', 'note', 'quiet', 'two', 'sure', 'print'] as const
/**
 * Repeats are weights: 'done' comes 3 times in 7. After 'done, but lost' the work is recorded, yet
 * the app sees a network error.
 */
const REPLIES = ['done', 'done', 'done', 'refused', 'failed', 'done, but lost', 'signed out'] as const
const EVENTS = ['tap', 'tap', 'tap', 'reply', 'reply', 'back', 'cover', 'wait', 'network', 'signOut'] as const

/** The number chooses what is tapped, which reply comes, and so on. */
type Event = [what: (typeof EVENTS)[number], choice: number]

interface Tapped {
  name: string
  isEntered: boolean
  isSent?: boolean
  /**
   * A question about earlier work was answered while this tap was open, so sending again is no
   * fault.
   */
  isAsked?: boolean
  isCancelled?: boolean
  end?: { at: number; how: string; isDone: boolean }
}

/**
 * Plays one order of events against a simulated ERP, app and operator, and gives the faults with a
 * trace. What earlier plays left in dialogs, toasts and open writes is dropped first, so that it
 * cannot change this one.
 */
async function play(events: Event[]) {
  vi.useFakeTimers({ now: 1_780_000_000_000 })
  for (const drop of [dropDialogs, dropToasts, dropOpenWrites]) drop()

  let now = 0
  let names = 0
  const taps: Tapped[] = []
  const told: { at: number; by: string; text: string }[] = []
  const faults = new Set<string>()
  const trace: string[] = []
  const note = (text: string) => trace.push(`   ${text.replaceAll('\n', ' / ')}`)
  const newName = (kind: string) => `«${kind} ${++names}»`
  // A name is tapped again while its entry is still in the form. Messages carry just the name, so
  // with several taps they cannot be laid to one of them.
  const isRepeated = ({ name }: Tapped) => taps.filter(tapped => tapped.name === name).length > 1

  // The ERP
  let isOnline = true
  vi.spyOn(navigator, 'onLine', 'get').mockImplementation(() => isOnline)
  const recorded: string[] = []
  const timesRecorded = (name: string) => recorded.filter(other => other === name).length
  const requests: ((reply: (typeof REPLIES)[number]) => void)[] = []

  // The promise stays open until a later event calls its function in requests with a reply, so
  // replies can come late and out of order.
  const request = (name: string, work = () => {}) =>
    new Promise<Respuesta>((resolve, reject) => {
      note(`request: ${name}`)
      requests.push(reply => {
        note(`reply to ${name}: ${reply}`)
        if (reply.startsWith('done')) work()
        if (reply === 'done') resolve({ Valor: true, Mensaje: null })
        else if (reply === 'refused') resolve({ Valor: false, Mensaje: `Lleno: ${name}` })
        else if (reply === 'done, but lost') reject(new Error('Network Error'))
        else reject({ isAxiosError: true, response: { status: reply === 'failed' ? 500 : 401 } })
      })
      if (!isOnline) requests.pop()!('failed')
    })
  const read = (name: string) => request(`read ${name}`)
  function write(tapped: Tapped, name: string) {
    if (tapped.isEntered && !tapped.isAsked && timesRecorded(name)) faults.add(`sent again unasked: ${name}`)
    tapped.isSent = true
    return request(name, () => void recorded.push(name))
  }

  // The app
  const forms: { erp: ErpCall; entered: Record<string, string> }[] = []
  function openForm() {
    const erp = useErpCall({ subject: 'linea:1', reload: () => sleep(5) })
    forms.push({ erp, entered: { box: newName('box'), plan: newName('plan') } })
  }
  const { app, stack } = mountPages({ '/': () => {}, '/form': openForm, '/other': () => {} })
  // The change is not awaited, as it may need the fake clock, which moves only when it is
  // advanced.
  function turn(change: Promise<unknown>) {
    void change
    return vi.advanceTimersByTimeAsync(600)
  }

  function hear(by: string, text: string) {
    note(`${by}: ${text}`)
    told.push({ at: now, by, text })
    for (const tapped of taps) {
      const { name: what } = tapped
      const times = timesRecorded(what)
      // Each key is a fault under its condition: 'twice' is untrue with one record. After repeated
      // taps, notSent and refused may speak of another tap of the same name, so they are let
      // through.
      const isUntrue = {
        'common.unconfirmed.lateSuccess': !times,
        'common.unconfirmed.twice': times < 2,
        'common.unconfirmed.maybeTwice': !times,
        'common.unconfirmed.notSent': times && !isRepeated(tapped),
        'common.unconfirmed.refused': times && !isRepeated(tapped),
      }
      for (const [key, isFault] of Object.entries(isUntrue))
        if (isFault && text.includes(t(key, { what, reason: '' }))) faults.add(`untrue: ${text}`)
    }
  }
  for (const by of ['Toast', 'Failure', 'Alert'] as const) {
    // Taken before the spy goes in, so that the real message still appears and its dialog can be
    // answered.
    const tell = BkNotification[by] as (text?: string | null, ...rest: unknown[]) => void
    vi.spyOn(BkNotification, by).mockImplementation((text?: string | null, ...rest: unknown[]) => {
      if (text) hear(by, text)
      tell(text, ...rest)
    })
  }

  // The operator
  async function tapForm(kind: (typeof KINDS)[number]) {
    const { erp, entered } = forms.at(-1)!
    const name = entered[kind] ?? newName(kind)
    const tapped: Tapped = { name, isEntered: kind in entered }
    taps.push(tapped)

    async function work(steps: ErpSteps) {
      const question = { text: `Sure? ${name}`, buttons: [{ text: 'No' }, { text: 'Yes' }] }
      if (kind === 'sure')
        if (!(await steps.readReply(() => read(name))) || !(await steps.ask(() => askDialog(question))))
          return
      const preloader = kind === 'quiet' ? false : undefined
      for (const what of kind === 'two' ? [name, `rest of ${name}`] : [name])
        if (!(await steps.writeAction(() => write(tapped, what), { what, preloader }))) return
      return true
    }
    const counts = {
      as: kind === 'box' ? ('cajas' as const) : ('planificar' as const),
      what: name,
      sent: name,
      entries: [name],
      // The form is found by what was sent, as the one in front may be another by now. A new name
      // stands for an emptied field.
      onDone(sent: string) {
        for (const { entered } of forms) if (entered[kind] === sent) entered[kind] = newName(kind)
      },
    }
    async function look() {
      const reply = await read(name).catch(() => undefined)
      // Undefined means that the ERP gave no usable answer, which is not the same as false, not
      // recorded.
      return reply?.Valor ? timesRecorded(name) > 0 : undefined
    }
    const print = () => erp.print(() => write(tapped, name), { what: name })
    const { how, result } =
      kind === 'print'
        ? { how: 'printed', result: await print() }
        : await (
            tapped.isEntered
              ? erp.begin(work, { counts: kind === 'plan' ? { ...counts, look } : counts })
              : erp.begin(work, { what: name })
          ).ended
    tapped.end = { at: now, how, isDone: !!result || (how === 'done' && tapped.isEntered) }
    note(`end of ${name}: ${how}`)
  }

  /** Tells the truth, and goes back where no answer is true. */
  function answer(choice?: number) {
    const { kind, text = '', buttons = [] } = shownDialog.value!
    // Undefined stays undefined and means back. A choice of 7 among 2 buttons gives button 1.
    let button = choice && choice % (buttons.length || 1)
    if (kind === 'question') {
      // The closing » keeps «box 1» from matching «box 12».
      const earlier = taps.find(({ name }) => text.includes(name))!.name
      const isUntrue = {
        [t('common.unconfirmed.done')]: !timesRecorded(earlier),
        [t('common.unconfirmed.sendAgain')]: timesRecorded(earlier),
        [t('common.unconfirmed.isAnother')]: Object.values(forms.at(-1)!.entered).includes(earlier),
      }
      if (isUntrue[buttons[button ?? 0]!.text]) button = undefined
      // The question may hold up any open tap, so all are marked. The first button and back both
      // count as cancelling.
      for (const tapped of taps)
        if (!tapped.end) Object.assign(tapped, { isAsked: true, isCancelled: !button })
    }
    note(`${kind} "${text}": ${button === undefined ? 'back' : (buttons[button]?.text ?? 'OK')}`)
    answerDialog(button)
  }

  const happens: Record<Event[0], (choice: number) => unknown> = {
    // tapForm is not awaited: it may end only after later events, such as its reply, and waiting
    // here would stop the play.
    tap(choice) {
      if (shownDialog.value) answer(choice)
      else if (stack.front.value?.path === '/form') void tapForm(KINDS[choice % KINDS.length]!)
    },
    // Choice 5 takes the second open request and answers 'done, but lost'. With one request open,
    // an odd choice does nothing.
    reply: choice => requests.splice(choice % 2, 1)[0]?.(REPLIES[choice % REPLIES.length]!),
    async back() {
      if (shownDialog.value) return answer()
      await turn(stack.back())
      if (stack.front.value?.path === '/') await turn(stack.open('/form'))
    },
    cover: () => shownDialog.value || turn(stack.open('/other')),
    wait: choice => vi.advanceTimersByTimeAsync(choice % 2 ? 11_000 : 65_000),
    network() {
      isOnline = !isOnline
      window.dispatchEvent(new Event(isOnline ? 'online' : 'offline'))
      // Going offline loses the replies of all open requests, though their work is recorded.
      if (!isOnline) for (const reply of requests.splice(0)) reply('done, but lost')
    },
    signOut() {
      if (shownDialog.value) return
      endSession()
      tellUnseenWork()
    },
  }
  async function take([what, choice]: Event) {
    trace.push(`${++now}. ${what}`)
    await happens[what](choice)
    await vi.advanceTimersByTimeAsync(20)
  }

  await turn(stack.open('/'))
  await turn(stack.open('/form'))
  for (const event of events) await take(event)
  // In the end all is answered.
  if (!isOnline) await take(['network', 0])
  // Choice 0 gives the oldest request 'done', and takes the first button of a dialog unless that
  // would be untrue.
  while (requests.length || shownDialog.value) await take([shownDialog.value ? 'tap' : 'reply', 0])
  await take(['signOut', 0])

  const isTold = ({ name, end }: Tapped) =>
    told.some(({ at, by, text }) => {
      // A failure or alert in the same event as the end counts without a name. A toast must name
      // the tap, unless the tap was not begun.
      const isThere = by !== 'Toast' || end!.how === 'notBegun'
      return at >= end!.at && (text.includes(name) || (isThere && at === end!.at))
    })
  const entries = forms.map(({ entered }) => Object.values(entered))
  for (const tapped of taps) {
    const { name, isEntered, isCancelled, end } = tapped
    if (isEntered && !timesRecorded(name) && !entries.flat().includes(name))
      faults.add(`lost from the form: ${name}`)
    if (!end) faults.add(`never ends: ${name}`)
    if (!end || isCancelled || isRepeated(tapped)) continue
    if (end.isDone && entries.at(-1)!.includes(name)) faults.add(`recorded, and still in the form: ${name}`)
    if (!end.isDone && !isTold(tapped)) faults.add(`told to nobody: ${name}`)
  }
  app.unmount()
  // Lets timers that are still pending run out here and not in the next play.
  await vi.advanceTimersByTimeAsync(130_000)
  vi.restoreAllMocks()
  return { faults: [...faults], trace }
}

let seed = Number(process.env.SEED ?? 1)
function random(below: number) {
  // The shift keeps the seed from 0 to 2 ** 32 - 1, so the result runs from 0 to below - 1. Only
  // the making of events draws from it, so the same SEED gives the same plays.
  seed = (Math.imul(seed, 1_664_525) + 1_013_904_223) >>> 0
  return Math.floor((seed / 2 ** 32) * below)
}

/**
 * Leaves out one event at a time and keeps the shorter list while it still shows a fault, not
 * necessarily the same one. The index stays after a removal, because the next event has moved to
 * it.
 */
async function shrink(events: Event[]) {
  for (let at = 0; at < events.length;) {
    const fewer = events.toSpliced(at, 1)
    if ((await play(fewer)).faults.length) events = fewer
    else at++
  }
  return events
}

it('holds in any order of events', { timeout: 3_600_000 }, async () => {
  for (let run = Number(process.env.RUNS ?? 1000); run > 0; run--) {
    // Gives 5 to 19 events.
    const events = Array.from({ length: 5 + random(15) }, (): Event => [
      EVENTS[random(EVENTS.length)]!,
      random(1000),
    ])
    if (!(await play(events)).faults.length) continue
    // The shortened order is played once more, as shrink gives only the events and not their
    // trace.
    const { faults, trace } = await play(await shrink(events))
    expect.fail([...faults, ...trace].join('\n'))
  }
})
