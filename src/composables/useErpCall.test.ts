/*
 * Pins down what happens to ERP calls whose replies are late, lost, refused or unreadable: what
 * the caller gets, what dialogs and toasts tell, what stays locked, and when the operator is asked
 * before something is sent again. Most tests hold a reply back with `pending`, answer or close a
 * dialog, and only then release the reply, so the order of those steps is the case under test.
 * Dialogs, toasts and open writes outlive a single `useErpCall`, which lets one screen meet what
 * another has left behind, and makes tests clear up after themselves.
 */
import type { Respuesta } from '@tillora/common/respuesta'
import { webStorage } from '@tillora/common/storage/webStorage'
import { afterEach, beforeEach, expect, it, onTestFinished, vi } from 'vitest'
import { createApp, effectScope, ref } from 'vue'
import { dropOpenWrites } from '@/js/common/erp/taps'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { answerDialog, shownDialog } from '@/js/common/feedback/dialogs'
import { mountPages } from '@/js/common/mountPages'
import { endSession } from '@/js/common/session'
import { dropToasts, shownToasts } from '@/js/common/feedback/toasts'
import { t } from '@/js/i18n'
import { useAppConfigStore } from '@/js/stores/appConfig'
import { createStores } from '@/js/stores/pinia'
import { sleep } from '@/js/utils/sleep'
import {
  isLocked,
  tellUnseenWork,
  toastConnectionFailed,
  useErpCall,
  type ErpCall,
  type Subject,
} from './useErpCall'

/** A call whose reply the test gives when it likes. */
function pending<Reply>() {
  // `reply` does nothing until `call` has been called, so a test must wait for the call before it
  // replies. The returned wrapper reads the variable late, because each call puts a new resolver
  // in it.
  let reply: (value: Reply) => void = () => {}
  const call = vi.fn(() => new Promise<Reply>(resolve => (reply = resolve)))
  return { call, reply: (value: Reply) => reply(value) }
}
const replying = (body: unknown) => async () => body as Respuesta
const failing = () => Promise.reject(new Error('Network Error'))
const pressBack = () => answerDialog()
const NAMED = { what: 'Palé 7' }

beforeEach(() => void createApp({}).use(createStores()))
afterEach(() => {
  // Dialogs queue up, so this answers them until `answerDialog` finds none. One left over would be
  // taken for a dialog of the next test.
  while (answerDialog());
  dropToasts()
})

// The last two columns are the result and the dialog's text. An accepted but empty payload gives
// `null`, a refusal or failure `undefined`, so callers can tell "nothing there" from "not read".
// The lower-case envelope carries its payload in `tag`, not in `mensaje`.
it.each([
  ['a payload', replying({ Valor: true, Mensaje: '[1]' }), [1], undefined],
  ['an empty payload', replying({ Valor: true, Mensaje: '' }), null, undefined],
  ['a refusal', replying({ Valor: false, Mensaje: 'Lleno' }), undefined, 'Lleno'],
  ['a lower-case payload', replying({ valor: true, mensaje: 'Ok', tag: [1] }), [1], undefined],
  ['a lower-case refusal', replying({ valor: false, mensaje: 'Lleno' }), undefined, 'Lleno'],
  ['a refusal without a word', replying({ Valor: false }), undefined, t('common.refusedByServer')],
  [
    'an unreadable payload',
    replying({ Valor: true, Mensaje: '{' }),
    undefined,
    t('common.checkYourConnection'),
  ],
  ['no envelope', replying('junk'), undefined, t('common.checkYourConnection')],
  ['no reply', failing, undefined, t('common.checkYourConnection')],
])('reads %s and leaves no preloader', async (_, call, carga, told) => {
  expect(await useErpCall().readAction(call)).toEqual(carga)
  expect(shownDialog.value?.text).toBe(told)
})

// With `mayBeNone` a 400 means that there is none and gives `null`; a 403 is still a failed read
// and gives `undefined`.
it.each([
  [400, null],
  [403, undefined],
])('a refusal by status %i where there may be none gives %s', async (status, carga) => {
  const call = () => Promise.reject({ isAxiosError: true, response: { status, data: { Mensaje: 'No' } } })
  expect(await useErpCall().readAction(call, { mayBeNone: true })).toBe(carga)
})

it('names a failed read as such, since it may follow a write that was done', async () => {
  await useErpCall().read(failing)
  expect(shownDialog.value?.title).toBe(t('common.notLoaded'))
})

it('names what was not sent, when what it builds on could not be read', async () => {
  // No write was reached, yet the dialog names the operation: the operator tapped for `Palé 7`,
  // not for the read before it.
  await useErpCall().operation(steps => steps.read(failing), NAMED)
  expect(shownDialog.value?.text).toContain(t('common.unconfirmed.notSent', NAMED))
})

// Each row makes the pending reply stale before it comes. The key `list` links the read to the
// newer one and to `forget`; leaving stops the scope in which `useErpCall` was set up. A stale
// reply gives `undefined` and opens no dialog.
it.each<[string, (erp: ErpCall, leave: () => void) => unknown]>([
  ['a newer read', erp => erp.read(async () => 'new', { latest: 'list' })],
  ['being forgotten', erp => erp.forget('list')],
  ['leaving the page', (_, leave) => leave()],
  ['signing out', endSession],
])('drops a reply after %s', async (_, meanwhile) => {
  const page = effectScope()
  const erp = page.run(useErpCall)!
  const { call, reply } = pending<string>()
  const result = erp.read(call, { latest: 'list' })
  await meanwhile(erp, () => page.stop())
  reply('old')
  expect(await result).toBeUndefined()
  expect(shownDialog.value).toBeUndefined()
})

it('sends one write at a time, also after back has taken the preloader away', async () => {
  const erp = useErpCall()
  const { call, reply } = pending<Respuesta>()
  const first = erp.writeAction(call, NAMED)
  // Back takes away the preloader, not the request. The second write is therefore turned down with
  // a toast, and `call` stays at one.
  pressBack()
  await erp.writeAction(call, NAMED)
  expect(call).toHaveBeenCalledOnce()
  expect(shownToasts.value.at(-1)?.text).toBe(t('common.stillWaiting'))

  // This dialog is open when the reply arrives and must still be there afterwards: a write that
  // ends may close its own preloader, nothing else. The reply also shows that a write, unlike a
  // read, does not parse `Mensaje`.
  BkNotification.Alert('Unread')
  reply({ Valor: true, Mensaje: 'no JSON' })
  expect(await first).toMatchObject({ Valor: true })
  expect(shownDialog.value?.text).toBe('Unread')
  expect(erp.busy.value).toBe(false)
})

it('reloads after a write without a reply, before the next one can start', async () => {
  const erp = useErpCall()
  // Records whether the screen is still locked while it reloads. A refusal is an answer and
  // returns without this reload. After a lost reply nobody knows what the ERP has, so the reload
  // must run before `busy` falls, or a next write could start from an old screen.
  const reload = vi.fn(() => erp.busy.value)
  await erp.writeAction(replying({ Valor: false, Mensaje: 'No' }), { ...NAMED, reload })
  expect(reload).not.toHaveBeenCalled()
  await erp.writeAction(failing, { ...NAMED, reload })
  expect(reload).toHaveReturnedWith(true)
})

it('covers no other page with a preloader once its own is left', async () => {
  const page = effectScope()
  const erp = page.run(useErpCall)!
  const [first, second] = [pending<boolean>(), pending<boolean>()]
  const done = erp.operation(async steps => {
    await steps.write(first.call)
    return steps.write(second.call)
  }, NAMED)
  // Back and leaving come before the first reply, so the second write starts when its page is
  // gone. It must still be sent, and its result given, but its preloader would now cover somebody
  // else's page.
  pressBack()
  page.stop()
  first.reply(true)
  await vi.waitFor(() => expect(second.call).toHaveBeenCalled())
  expect(shownDialog.value).toBeUndefined()
  second.reply(true)
  expect(await done).toEqual({ reply: true })
})

/** The calls of a page that another one covers as soon as `cover` is called. */
async function coveredPage(onOpen = (_: ErpCall) => {}) {
  // Set while `/` is being opened, so it is there by the time `open` resolves. `onOpen` runs
  // earlier than that, inside the page's setup.
  let erp!: ErpCall
  const { app, stack } = mountPages({
    '/': () => onOpen((erp = useErpCall({ subject: 'ordenCarga:1' }))),
    '/line': () => {},
  })
  onTestFinished(() => app.unmount())
  await stack.open('/')
  return { erp, cover: () => stack.open('/line') }
}

it('asks also while its page is still being opened', async () => {
  const question = vi.fn(async () => true)
  // The question comes up before `open` has finished. A page that is still being opened must not
  // pass for a covered one, or its questions would be dropped.
  await coveredPage(erp => void erp.operation(steps => steps.ask(question), { what: 'Volcar 7' }))
  expect(question).toHaveBeenCalled()
})

it('tells by its name what a covered page can no longer ask about', async () => {
  const { erp, cover } = await coveredPage()
  const { call, reply } = pending<boolean>()
  const question = vi.fn(async () => true)
  const finish = (what: string) =>
    erp.operation(async steps => (await steps.read(call)) && steps.ask(question), { what })
  const first = finish('Finalizar 7')
  // The read is still pending when another page covers this one. The question would then appear
  // over the wrong page, so it is not asked, and the operation is reported as not sent.
  pressBack()
  await cover()
  reply(true)
  await first
  expect(question).not.toHaveBeenCalled()
  expect(shownDialog.value?.text).toContain(t('common.unconfirmed.notSent', { what: 'Finalizar 7' }))
})

it('tells by its name what a covered page drops for an earlier one', async () => {
  const { erp, cover } = await coveredPage()
  const { call, reply } = pending<Respuesta>()
  const hanging = erp.writeAction(call, NAMED)
  answerDialog(STOP_WAITING)
  await hanging
  await cover()
  // `Palé 7` still hangs, so this write would first need a question about it. A covered page
  // cannot ask, hence the write is dropped and named.
  await erp.writeAction(accepting(), { what: 'Palé 8' })
  expect(shownDialog.value?.text).toContain(t('common.unconfirmed.notSent', { what: 'Palé 8' }))
  reply({ Valor: true, Mensaje: null })
})

// With `what` the dialog can name what was not sent; with `null` there is no name, and a toast
// says that something was not loaded. Either way the error also reaches the caller.
it.each([
  ['its name', 'Palé 7', () => shownDialog.value?.text, t('common.unconfirmed.notSent', NAMED)],
  ['what is missing', null, () => shownToasts.value.at(-1)?.text, t('common.notLoaded')],
])('work that throws is told by %s', async (_, what, told, expected) => {
  const work = async () => void (undefined as unknown as Respuesta[])[0]
  await expect(useErpCall().operation(work, { what })).rejects.toThrow()
  expect(told()).toContain(expected)
})

it('says after back that it goes on, although it still reads', async () => {
  const { call, reply } = pending<boolean>()
  const write = vi.fn(async () => true)
  const done = useErpCall().operation(async steps => {
    await steps.read(call)
    return steps.write(write)
  }, NAMED)
  await vi.waitFor(() => expect(call).toHaveBeenCalled())
  // The read is not cancellable, so back only stops the waiting: the toast says that the work goes
  // on, and the write follows.
  pressBack()
  expect(shownToasts.value.at(-1)?.text).toBe(t('common.unconfirmed.waiting', NAMED))
  reply(true)
  await done
  expect(write).toHaveBeenCalled()
})

it('sends no write once the operation has been cancelled', async () => {
  const { call, reply } = pending<boolean>()
  const finish = vi.fn(async () => true)
  const done = useErpCall().operation(async erp => {
    // `cancellable` turns back into a real cancel. The read still gets its reply, but the write
    // after it must not go out.
    await erp.read(call, { cancellable: true })
    await erp.write(finish)
  }, NAMED)
  pressBack()
  reply(true)
  await done
  expect(finish).not.toHaveBeenCalled()
  expect(shownToasts.value.at(-1)?.text).toBe('Proceso cancelado.')
})

// One refusal, three treatments: `writeAction` tells it and gives `undefined`, `writeReply` hands
// the envelope on with upper-case keys and tells nothing, `write` tells it as well. An empty body
// is no envelope, so `writeAction` takes it for a failure; `write` accepts it and wraps it in
// `reply`, which keeps an empty reply apart from `undefined`.
it.each([
  [
    'writeAction',
    { valor: true, mensaje: 'Hecho', id: 7 },
    { Valor: true, Mensaje: 'Hecho', id: 7 },
    undefined,
  ],
  ['writeAction', { valor: false, mensaje: 'Lleno' }, undefined, 'Lleno'],
  ['writeAction', '', undefined, t('common.checkYourConnection')],
  ['writeReply', { valor: false, mensaje: 'Lleno' }, { Valor: false, Mensaje: 'Lleno' }, undefined],
  ['write', '', { reply: '' }, undefined],
  ['write', { valor: false, mensaje: 'Lleno' }, undefined, 'Lleno'],
] as const)('%s judges the reply %j', async (kind, body, given, told) => {
  expect(await useErpCall()[kind as 'writeAction'](replying(body), NAMED)).toEqual(given)
  expect(shownDialog.value?.text).toBe(told)
})

it('keeps a subject locked for the next page until the reply is there and that page has reloaded', async () => {
  const [first, second] = [effectScope(), effectScope()]
  const [hanging, reloading] = [pending<Respuesta>(), pending<void>()]
  const late = first.run(() => useErpCall({ subject: 'punto:1' }))!.writeAction(hanging.call, NAMED)
  // The lock belongs to the subject, not to the page that sent. The second page is therefore
  // blocked by the first one's request, while `punto:2` is free.
  first.stop()
  const erp = second.run(() => useErpCall({ subject: 'punto:1', reload: reloading.call }))!
  const again = vi.fn(async () => true)

  await erp.write(again, NAMED)
  expect(await erp.write(async () => true, { ...NAMED, subject: 'punto:2' })).toBeDefined()
  hanging.reply({ Valor: true, Mensaje: '' })
  await late
  // The reply is there, but this page's own reload still hangs. It shows the state from before the
  // write, so it stays locked until `reloading` resolves.
  await erp.write(again, NAMED)
  expect(again).not.toHaveBeenCalled()

  reloading.reply()
  await vi.waitUntil(() => !erp.busy.value)
  await erp.write(again, NAMED)
  expect(again).toHaveBeenCalledOnce()
  expect(reloading.call).toHaveBeenCalledOnce()
  second.stop()
})

it('writes to another pallet while the screen loads again for the one before', async () => {
  const scope = effectScope()
  // This reload never ends, so it would block the whole order if it locked more than the pallet
  // concerned. Pallets 2 and 3 go out beside it; pallet 1 does not, because the screen has not
  // loaded since its late reply.
  const [hanging, reload] = [pending<Respuesta>(), vi.fn(() => new Promise(() => {}))]
  const erp = scope.run(() => useErpCall({ subject: 'ordenCarga:1', reload }))!
  const load = (pale: number, call: () => Promise<Respuesta>) =>
    erp.writeAction(call, { what: `Palé ${pale}`, subject: `ordenCarga:1/${pale}` })
  const first = load(1, hanging.call)
  answerDialog(STOP_WAITING)
  await first
  expect(reload).toHaveBeenCalledOnce()
  expect(await load(2, accepting())).toBeDefined()

  hanging.reply({ Valor: true, Mensaje: null })
  await vi.waitFor(() => expect(reload).toHaveBeenCalledTimes(2))
  expect(await load(3, accepting())).toBeDefined()
  expect(await load(1, accepting())).toBeUndefined()
  scope.stop()
})

it('sends the next one while the screen loads again after a refusal', async () => {
  const scope = effectScope()
  // Never ends either, yet `busy` is false: after a refusal the reload runs beside the next write
  // instead of holding it up.
  const reload = vi.fn(() => new Promise(() => {}))
  const erp = scope.run(() => useErpCall({ subject: 'ordenCarga:1', reload }))!
  await erp.writeAction(replying({ Valor: false, Mensaje: 'Lleno' }), NAMED)
  await vi.waitFor(() => expect(reload).toHaveBeenCalled())
  expect(erp.busy.value).toBe(false)
  expect(await erp.writeAction(accepting(), NAMED)).toBeDefined()
  scope.stop()
})

// `all` overlaps with each id of its kind, in both directions. Ids are compared whole, so 7 does
// not lock 71.
it.each<[Subject, Subject, boolean]>([
  ['planificacion:all', 'planificacion:7', true],
  ['planificacion:7', 'planificacion:all', true],
  ['planificacion:all', 'prioridad:7', false],
  ['planificacion:7', 'planificacion:71', false],
])('a write to %s locks %s: %s', async (written, shown, expected) => {
  const { call, reply } = pending<Respuesta>()
  const write = useErpCall().writeAction(call, { ...NAMED, subject: written })
  expect(isLocked(shown)).toBe(expected)
  reply({ Valor: true, Mensaje: null })
  await write
})

/** A screen that books boxes on line 1, and what it has been told to take off. */
function boxes(screen = effectScope()) {
  // The stores are replaced on each call, but open writes are not. That is how a second `boxes()`
  // stands for the same line opened again, and why sign-in data must be set after it.
  createApp({}).use(createStores())
  onTestFinished(() => screen.stop())
  const erp = screen.run(() => useErpCall({ subject: 'linea:1' }))!
  // Collects the `sent` value that `onDone` is given. That may be the one of an earlier write
  // rather than of the one just tapped.
  const takenOff: string[] = []
  const send = (caja: string, call: (sent: string) => Promise<Respuesta>, entries?: string[]) =>
    erp.writeAction(call, {
      counts: { as: 'cajas', what: caja, sent: caja, entries, onDone: sent => void takenOff.push(sent) },
    })
  return { erp, takenOff, send, leave: () => screen.stop() }
}
const accepting = () => vi.fn(replying({ Valor: true }))
/**
 * These are positions among a dialog's buttons. On a preloader 0 stops the waiting; 1 to 3 answer
 * the question about an earlier write that counts.
 */
const STOP_WAITING = 0
const [DONE, SEND, ANOTHER] = [1, 2, 3]

// Without `entries` nobody can tell whether `new` repeats `old`, so the operator decides. "Done"
// sends nothing and takes `old` off; "send" replaces it by `new`; "another" takes both off after
// one send. Closing the question settles nothing, so the next tap is asked again, while after the
// other answers it goes straight to its preloader.
it.each([
  ['closed', undefined, { sends: 0, takenOff: [] }, 'asks'],
  ['"it is done"', DONE, { sends: 0, takenOff: ['old'] }, 'sends'],
  ['"send"', SEND, { sends: 1, takenOff: ['new'] }, 'sends'],
  ['"it is done, and this is another"', ANOTHER, { sends: 1, takenOff: ['old', 'new'] }, 'sends'],
])('asks after a lost reply, whatever is entered since: %s', async (_, button, expected, next) => {
  const lost = boxes()
  await lost.send('old', failing)
  answerDialog()
  lost.leave()

  const { send, takenOff } = boxes()
  const call = accepting()
  const again = send('new', call)
  expect(shownDialog.value?.text).toContain('old')
  answerDialog(button)
  await again
  expect({ sends: call.mock.calls.length, takenOff }).toEqual(expected)

  void send('newer', call)
  expect(shownDialog.value?.kind).toBe(next === 'asks' ? 'question' : 'preloader')
  answerDialog(DONE)
})

it('takes off what was entered anew and reads the same, once the operator says that it is done', async () => {
  const { erp, takenOff } = boxes()
  const send = (sent: string, call: () => Promise<Respuesta>) =>
    erp.writeAction(call, {
      counts: {
        as: 'cajas',
        what: '5 rolls',
        sent,
        entries: [sent],
        onDone: sent => void takenOff.push(sent),
      },
    })
  await send('old', failing)
  answerDialog()
  // Differs from the first in `sent` and `entries` but reads the same. Once the operator says it
  // is done, the screen holds `anew`, so that is what has to be taken off, not `old`.
  const again = send('anew', accepting())
  answerDialog(DONE)
  await again
  expect(takenOff).toEqual(['anew'])
  expect(shownToasts.value.at(-1)?.text).toBe(t('common.unconfirmed.notSentAgain', { what: '5 rolls' }))
})

// The first write has entry `e`. Once it is accepted, `['f']` shares nothing with it and goes out,
// while `['e', 'f']` would book `e` twice and is held back whole. After a refusal nothing was
// booked, so the same entry may go.
it.each([
  ['accepted, the next is the same', { Valor: true }, ['e'], 0, ['old']],
  ['accepted, the next is another', { Valor: true }, ['f'], 1, ['old', 'new']],
  ['accepted, the next has more', { Valor: true }, ['e', 'f'], 0, ['old']],
  ['refused', { Valor: false, Mensaje: 'Lleno' }, ['e'], 1, ['new']],
])('a late reply settles the question about it: %s', async (_, verdict, entries, sends, taken) => {
  const { send, takenOff, erp } = boxes()
  const { call, reply } = pending<Respuesta>()
  const signIn = (UserName: string) =>
    (useAppConfigStore().userLoginData = { UserName, loginDate: new Date() })
  signIn('ana')
  const first = send('old', call, ['e'])
  answerDialog(STOP_WAITING)
  await first
  expect(erp.busy.value).toBe(false)
  // The name changes in case alone, and the late reply must still settle the question as for one
  // user.
  signIn('Ana')

  const next = accepting()
  const second = send('new', next, entries)
  expect(shownDialog.value?.text).toContain(t('common.unconfirmed.mayArrive'))
  reply({ Mensaje: null, ...verdict })
  await second // The second one's question has closed by itself.
  expect(next).toHaveBeenCalledTimes(sends)
  expect(takenOff).toEqual(taken)
  const told = [shownDialog.value?.text, ...shownToasts.value.map(({ text }) => text)].join()
  expect(told).toContain(verdict.Valor ? t('common.unconfirmed.lateSuccess', { what: 'old' }) : 'Lleno')
  expect(told.includes(t('common.unconfirmed.notSent', { what: 'new' }))).toBe(!sends)
})

// The operator sends on in both rows, and then the first write succeeds late. With the same entry
// that means booked twice; with another one it merely arrived after the later write. The button's
// label says beforehand which of the two it will be.
it.each([
  ['the same', ['e'], 'common.unconfirmed.sendAgain', 'common.unconfirmed.twice'],
  ['something else', ['f'], 'common.unconfirmed.isAnother', 'common.unconfirmed.overtaken'],
])('asks before %s is sent, and tells what a late success means then', async (_, entries, answer, told) => {
  const { send } = boxes()
  const { call, reply } = pending<Respuesta>()
  const first = send('old', call, ['e'])
  answerDialog(STOP_WAITING)
  await first

  const next = send('new', accepting(), entries)
  expect(shownDialog.value?.buttons?.[SEND]?.text).toBe(t(answer))
  answerDialog(SEND)
  await next
  reply({ Valor: true, Mensaje: null })
  await vi.waitFor(() => expect(shownDialog.value?.text).toBe(t(told, { what: 'old' })))
})

it('a repeat that the ERP has refused does not stand in for the first', async () => {
  const { send, takenOff } = boxes()
  const { call, reply } = pending<Respuesta>()
  const first = send('old', call, ['e'])
  answerDialog(STOP_WAITING)
  await first
  // The refusal answers for the repeat alone. The first write may still arrive, so the third tap
  // is asked about it, and its late success then keeps the third from being sent.
  const refused = send('old', replying({ Valor: false, Mensaje: 'Lleno' }), ['e'])
  answerDialog(SEND)
  await refused
  answerDialog()

  const third = accepting()
  const last = send('old', third, ['e'])
  expect(shownDialog.value?.text).toContain(t('common.unconfirmed.mayArrive'))
  reply({ Valor: true, Mensaje: null })
  await last
  expect(third).not.toHaveBeenCalled()
  expect(takenOff).toEqual(['old'])
  expect(shownDialog.value).toBeUndefined()
})

it('a repeat about which the ERP asks is not sent once the first is recorded', async () => {
  const { erp, send } = boxes()
  const { call, reply } = pending<Respuesta>()
  const first = send('old', call, ['e'])
  answerDialog(STOP_WAITING)
  await first

  const [again, question] = [pending<Respuesta>(), pending<boolean>()]
  const anyway = accepting()
  const counts = { as: 'cajas' as const, what: 'old', sent: 'old', entries: ['e'], onDone() {} }
  const repeat = erp.operation(
    async steps => {
      // A refusal can be a question of the ERP, and `true` from `onRefused` lets the operation go
      // on. By then the first write has been recorded, so sending `anyway` would book the same
      // boxes twice.
      await steps.writeAction(again.call, { onRefused: question.call })
      return steps.writeAction(anyway)
    },
    { counts },
  )
  answerDialog(SEND)
  await vi.waitFor(() => expect(again.call).toHaveBeenCalled())
  reply({ Valor: true, Mensaje: null })
  // Lets the first write's success be handled before the repeat is refused; in the same tick their
  // order would be left open.
  await sleep(0)
  again.reply({ Valor: false, Mensaje: '¿Seguro?' })
  await vi.waitFor(() => expect(question.call).toHaveBeenCalled())
  await vi.waitFor(() => expect(allTold()).toContain(t('common.unconfirmed.lateSuccess', { what: 'old' })))
  question.reply(true)
  await repeat
  expect(anyway).not.toHaveBeenCalled()
})

// Three sends of one entry: the first hangs, the second is refused late, the third is accepted.
// When the first then succeeds, it and the third are both recorded, hence "twice", although `old`
// is taken off once.
it('a first one whose repeat was refused, but not the next repeat, is there twice', async () => {
  const { send, takenOff } = boxes()
  const [first, second] = [pending<Respuesta>(), pending<Respuesta>()]
  const hanging = send('old', first.call, ['e'])
  answerDialog(STOP_WAITING)
  await hanging
  const repeat = send('old', second.call, ['e'])
  answerDialog(SEND)
  await vi.waitFor(() => expect(second.call).toHaveBeenCalled())
  answerDialog(STOP_WAITING)
  await repeat
  const last = send('old', accepting(), ['e'])
  answerDialog(SEND)
  await last
  second.reply({ Valor: false, Mensaje: 'Lleno' })
  await new Promise(resolve => setTimeout(resolve))
  answerDialog()
  first.reply({ Valor: true, Mensaje: null })
  await vi.waitFor(() => expect(shownDialog.value?.text).toBe(t('common.unconfirmed.twice', { what: 'old' })))
  expect(takenOff).toEqual(['old'])
})

// The first success arrives while the repeat still runs, so nothing can be said yet. A refused
// repeat leaves one booking, an accepted one makes two, and one without an answer leaves it open,
// so nothing is taken off.
it.each([
  ['refused', replying({ Valor: false, Mensaje: 'Lleno' }), ['old'], 'common.unconfirmed.refused'],
  ['accepted', replying({ Valor: true }), ['old'], 'common.unconfirmed.twice'],
  ['not answered', failing, [], 'common.unconfirmed.maybeTwice'],
])('only the end of a repeat shows whether the first one is there twice: %s', async (_, end, taken, text) => {
  const { send, takenOff } = boxes()
  const [first, second] = [pending<Respuesta>(), pending<void>()]
  const hanging = send('old', first.call, ['e'])
  answerDialog(STOP_WAITING)
  await hanging
  const repeat = send('old', () => second.call().then(end), ['e'])
  answerDialog(SEND)
  await vi.waitFor(() => expect(second.call).toHaveBeenCalled())
  answerDialog(STOP_WAITING)
  await repeat

  // Nothing is told at this point, so the reload of another screen on the same line serves as the
  // sign that the late reply has been handled.
  const reload = vi.fn()
  const list = effectScope()
  list.run(() => useErpCall({ subject: 'linea:1', reload }))
  first.reply({ Valor: true, Mensaje: null })
  await vi.waitFor(() => expect(reload).toHaveBeenCalled())
  expect([shownDialog.value, takenOff]).toEqual([undefined, []])
  second.reply()
  const told: (string | undefined)[] = []
  await vi.waitFor(() => {
    while (shownDialog.value) {
      told.push(shownDialog.value.text)
      answerDialog()
    }
    expect(told).toContain(t(text, { what: 'old', reason: 'Lleno' }))
  })
  expect(takenOff).toEqual(taken)
  list.stop()
  // Clears the writes that a row may leave open, or later tests on this line would be asked about
  // them.
  dropOpenWrites()
})

// These writes have no `counts` and are compared by `what`. A refusal of `note 7` no longer
// matters once `note 7` has been accepted; after `note 8` it does.
it.each([
  ['says nothing once the same has been sent again', 'note 7', false],
  ['is told when something else has been sent', 'note 8', true],
])('a late refusal %s', async (_, what, isTold) => {
  const { erp } = boxes()
  const { call, reply } = pending<Respuesta>()
  const save = (what: string, call: () => Promise<Respuesta>) =>
    erp.operation(steps => steps.writeAction(call), { what })
  const first = save('note 7', call)
  answerDialog(STOP_WAITING)
  await first

  const next = save(what, accepting())
  // Position 1 sends here: the question about work that does not count has no "it is done" before
  // it.
  answerDialog(1)
  expect(await next).toBeDefined()
  reply({ Valor: false, Mensaje: 'Lleno' })
  await new Promise(resolve => setTimeout(resolve))
  expect(!!shownDialog.value?.text?.includes('Lleno')).toBe(isTold)
})

// The operator has chosen to send, but the operation is still reading when the first write turns
// out to be recorded. The same entry is stopped just before its write. Another one goes out, and
// the first is told as a plain late success, because it was recorded before and not after.
it.each([
  ['the same is not sent', ['e'], 0, ['old']],
  ['something else is sent, and not overtaken', ['f'], 1, ['old', 'new']],
])('a reply that comes while the next one still reads is in time: %s', async (_, entries, sends, taken) => {
  const { erp, send, takenOff } = boxes()
  const [request, look] = [pending<Respuesta>(), pending<boolean>()]
  const first = send('old', request.call, ['e'])
  answerDialog(STOP_WAITING)
  await first

  const next = accepting()
  const counts = { as: 'cajas', what: 'new', sent: 'new', entries } as const
  const second = erp.operation(
    async steps => {
      await steps.read(look.call)
      return !!(await steps.writeReply(next))
    },
    { counts: { ...counts, onDone: sent => void takenOff.push(sent) } },
  )
  answerDialog(SEND)
  await vi.waitFor(() => expect(look.call).toHaveBeenCalled())
  request.reply({ Valor: true, Mensaje: null })
  await vi.waitFor(() => expect(takenOff).toEqual(['old']))
  look.reply(true)
  await second
  expect(next).toHaveBeenCalledTimes(sends)
  expect(takenOff).toEqual(taken)
  expect(shownDialog.value).toBeUndefined()
  const told = shownToasts.value.map(({ text }) => text).join()
  expect(told).toContain(t('common.unconfirmed.lateSuccess', { what: 'old' }))
  expect(told.includes(t('common.unconfirmed.notSent', { what: 'new' }))).toBe(!sends)
})

// Without `counts` the names of the operations decide, not the names of their steps: the first
// one's write is called `a part`, and still the second `note 7` is held back. The question about
// the first closes by itself.
it.each([
  ['is not sent once more', 'note 7', 0],
  ['goes ahead when it is something else', 'note 8', 1],
])('what was tapped while an earlier one ran on, and is sent after its end, %s', async (_, what, sends) => {
  const { erp } = boxes()
  const [request, look] = [pending<Respuesta>(), pending<boolean>()]
  const first = erp.operation(steps => steps.writeAction(request.call, { what: 'a part' }), {
    what: 'note 7',
  })
  answerDialog(STOP_WAITING)
  await first

  const again = accepting()
  const second = erp.operation(
    async steps => {
      await steps.read(look.call)
      await steps.writeAction(again)
    },
    { what },
  )
  request.reply({ Valor: true, Mensaje: null })
  await vi.waitFor(() => expect(shownToasts.value.map(({ text }) => text).join()).toContain('note 7'))
  // The operation that is not sent may end without reading at all, so waiting for its read would
  // hang.
  if (sends) await vi.waitFor(() => expect(look.call).toHaveBeenCalled())
  look.reply(true)
  await second
  expect(again).toHaveBeenCalledTimes(sends)
  const told = shownToasts.value.map(({ text }) => text)
  expect(told.includes(t('common.unconfirmed.notSentAgain', { what }))).toBe(!sends)
})

it.each([
  ['lost', failing],
  ['accepted', replying({ Valor: true })],
])('only a reading that began after a late reply shows what came of it: %s', async (_, outcome) => {
  boxes()
  const [request, early] = [pending<void>(), pending<boolean>()]
  // The first reload hangs on `early`, later ones give `false` at once. `early` began before the
  // late reply, so its `true` says nothing about what came of it and must not close the write.
  const reload = vi.fn(async () => false).mockImplementationOnce(early.call)
  const screen = effectScope()
  const board = screen.run(() => useErpCall({ subject: 'planificacion:7', reload }))!
  // A look answers `true` for found, `false` for not there and `undefined` for unknown. A reload
  // that failed therefore has to give `undefined`, not `false`.
  const look = async () => ((await reload()) ? false : undefined)
  const plan = (call: () => Promise<Respuesta>) =>
    board.writeAction(call, {
      counts: { as: 'planificar', what: 'two pallets', sent: 2, onDone() {}, look },
    })
  const first = plan(() => request.call().then(outcome))
  answerDialog(STOP_WAITING)
  await vi.waitFor(() => expect(reload).toHaveBeenCalledOnce())
  request.reply()
  await vi.waitFor(() => expect(reload).toHaveBeenCalledTimes(2))
  early.reply(true)
  await first
  await vi.waitUntil(() => !board.busy.value)

  while (answerDialog());
  void plan(accepting())
  await vi.waitFor(() => expect(shownDialog.value?.text).toContain('two pallets'))
  answerDialog(DONE)
  screen.stop()
})

/** The page is left while it sends, and only then comes the reply. */
async function acceptOnceLeft({ send, leave }: ReturnType<typeof boxes>, entries?: string[]) {
  const { call, reply } = pending<Respuesta>()
  const late = send('old', call, entries)
  pressBack()
  // The page must be gone before the reply comes. The work is then recorded, but no screen of the
  // sender is left to take it off.
  leave()
  reply({ Valor: true, Mensaje: null })
  await late
}

it('asks on the page that was opened before the reply of the one that was left', async () => {
  // The second `boxes()` looks idle but matters: it shows the line as it was before the reply, and
  // as long as it is open the recorded write is asked about.
  const [left] = [boxes(), boxes()]
  await acceptOnceLeft(left)

  const next = accepting()
  const following = boxes() // As the page to which the opened one hands its work.
  const again = following.send('old', next)
  expect(shownDialog.value?.text).toContain(t('common.unconfirmed.recorded'))
  answerDialog(DONE)
  await again
  expect(next).not.toHaveBeenCalled()
  expect(following.takenOff).toEqual(['old'])
})

// `['f']` has nothing in common with the recorded `['e']` and is sent unasked. The last tap has
// other entries too, but reads `old` like the recorded write, and that alone is enough to ask.
it('asks nothing about what is recorded before something else', async () => {
  const [left, opened] = [boxes(), boxes()]
  await acceptOnceLeft(left, ['e'])

  const next = accepting()
  void opened.send('new', next, ['f'])
  await vi.waitFor(() => expect(next).toHaveBeenCalledOnce())
  expect(shownDialog.value).toBeUndefined()

  await vi.waitUntil(() => !opened.erp.busy.value)
  void opened.send('old', next, ['g'])
  expect(shownDialog.value?.text).toContain(t('common.unconfirmed.recorded'))
  answerDialog(DONE)
})

it('asks no more once the screens that showed the place are gone', async () => {
  const [left, opened] = [boxes(), boxes()]
  await acceptOnceLeft(left)
  // A screen without a subject shows no place. It stays alive throughout, yet must not keep the
  // question about the line open.
  const home = effectScope()
  home.run(() => useErpCall()) // Built before the page above it is gone.
  opened.leave()

  const next = accepting()
  await boxes().send('old', next)
  expect(next).toHaveBeenCalledOnce()
  home.stop()
})

it('still asks on a screen that was elsewhere when another one of the place was left', async () => {
  const [left, closed] = [boxes(), boxes()]
  const subject = ref<Subject>('linea:1')
  const screen = effectScope()
  const stayed = screen.run(() => useErpCall({ subject }))!
  await acceptOnceLeft(left)
  // The screen moves away while the other one closes, and then comes back. It has not loaded since
  // the write was recorded, so it must still ask.
  subject.value = 'linea:2'
  closed.leave()
  subject.value = 'linea:1'

  const counts = { as: 'cajas', what: 'old', sent: 'old', onDone() {} } as const
  void stayed.writeAction(accepting(), { counts })
  expect(shownDialog.value?.text).toContain(t('common.unconfirmed.recorded'))
  answerDialog(DONE)
  screen.stop()
})

it('asks too when the page writes for the part of it that shows the place', async () => {
  const left = boxes()
  // The page's own subject is `planta:1`. Whether to ask follows from the place written to, which
  // the popup shows.
  const page = useErpCall({ subject: 'planta:1' })
  const popup = effectScope()
  popup.run(() => useErpCall({ subject: 'linea:1' }))
  await acceptOnceLeft(left)

  const counts = { as: 'cajas', what: 'old', sent: 'old', onDone() {} } as const
  void page.writeAction(accepting(), { subject: 'linea:1', counts })
  expect(shownDialog.value?.text).toContain(t('common.unconfirmed.recorded'))
  answerDialog(DONE)
  popup.stop()
})

it('says who has sent the earlier write', async () => {
  const { erp, leave } = boxes()
  useAppConfigStore().userLoginData = { UserName: 'eva', loginDate: new Date() }
  const { call, reply } = pending<Respuesta>()
  const first = erp.writeAction(call, NAMED)
  answerDialog(STOP_WAITING)
  await first
  void erp.writeAction(accepting(), { what: 'Palé 8' })
  expect(shownDialog.value?.text).toContain('eva:\nPalé 7')
  reply({ Valor: false, Mensaje: null })
  leave()
})

it('still asks about a write that has been overtaken by one of another kind', async () => {
  const { erp, send, leave } = boxes()
  const first = send('old', () => new Promise(() => {}))
  answerDialog(STOP_WAITING)
  await first
  // Has no `counts`, so it says nothing about the boxes of `old`. Sending it past the hanging
  // write must leave that one open for the next tap with boxes.
  const other = erp.writeAction(accepting(), NAMED)
  answerDialog(1)
  expect(await other).toBeDefined()

  void send('new', accepting())
  expect(shownDialog.value?.text).toContain('old')
  answerDialog(DONE)
  leave()
})

// After 400, 401 and 403 the work counts as not done, and the next tap goes straight to its
// preloader. A 408 or 500 leaves that open, so the next tap is asked. The ERP's own words are
// shown for the 400 but not for the 500.
it.each([
  [400, { Mensaje: 'Sin crédito' }, 'Sin crédito', 'preloader'],
  [400, null, t('common.answeredWithError', { status: 400 }), 'preloader'],
  [401, null, t('common.answeredWithError', { status: 401 }), 'preloader'],
  [403, null, t('common.answeredWithError', { status: 403 }), 'preloader'],
  [408, null, t('common.answeredWithError', { status: 408 }), 'question'],
  [500, { Mensaje: 'Error' }, t('common.answeredWithError', { status: 500 }), 'question'],
])('after a status %i', async (status, data, told, next) => {
  const { send, leave } = boxes()
  await send('old', () => Promise.reject({ isAxiosError: true, response: { status, data } }))
  expect(shownDialog.value?.text).toBe(told)
  answerDialog()
  void send('old', accepting())
  expect(shownDialog.value?.kind).toBe(next)
  answerDialog(DONE)
  leave()
})

it('what fails without a network has not been sent, and the next tap sends it unasked', async () => {
  const onLine = vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(false)
  onTestFinished(() => onLine.mockRestore())
  const reload = vi.fn()
  const erp = useErpCall({ subject: 'pale:7', reload })
  const counts = { as: 'volcado', what: '5 envases', sent: 5, onDone() {} } as const
  const dump = (call: () => Promise<Respuesta>) => erp.operation(steps => steps.writeReply(call), { counts })
  const recover = (call: () => Promise<Respuesta>) => erp.writeReply(call, { counts })

  // Both ways of sending must take a failure without a network as not sent: no reload, and no
  // question on the next tap.
  for (const send of [dump, recover]) {
    onLine.mockReturnValue(false)
    await send(() => Promise.reject({ isAxiosError: true }))
    expect(shownDialog.value?.text).toBe(t('common.unconfirmed.offline'))
    answerDialog()
    onLine.mockReturnValue(true)
    expect(await send(accepting())).toBeTruthy()
  }
  expect(reload).not.toHaveBeenCalled()

  onLine.mockReturnValue(false)
  // The network returns while the request is under way. `onLine` is still mocked as false when it
  // fails, so the event alone has to show that the request may have gone out, and the next tap is
  // asked.
  await recover(() => {
    window.dispatchEvent(new Event('online'))
    return failing()
  })
  answerDialog()
  void recover(accepting())
  expect(shownDialog.value?.kind).toBe('question')
  answerDialog(DONE)
})

it('of two earlier writes the first stays open until the second is answered for too', async () => {
  const { erp, takenOff, leave } = boxes()
  const clockIn = (call: () => Promise<Respuesta>, ...ids: number[]) =>
    erp.writeAction(call, {
      subject: ids.map((id): Subject => `trabajador:${id}`),
      counts: {
        as: 'marcaje',
        what: `${ids}`,
        sent: `${ids}`,
        entries: ids.map(String),
        onDone: sent => void takenOff.push(sent),
      },
    })
  const { call, reply } = pending<Respuesta>()
  const first = clockIn(call, 1)
  answerDialog(STOP_WAITING)
  await first
  await clockIn(failing, 2)
  while (answerDialog());

  const next = accepting()
  // Meets two open writes: worker 1 still hangs, worker 2 got no reply. "Send" about worker 1 must
  // not close that write yet, because the question about worker 2 is still to come. Meanwhile
  // worker 1 is recorded, so sending both would clock him in twice, and nothing goes out.
  const both = clockIn(next, 1, 2)
  answerDialog(SEND)
  await vi.waitFor(() => expect(shownDialog.value?.text).toContain(t('common.unconfirmed.noReply')))
  reply({ Valor: true, Mensaje: null })
  await vi.waitFor(() => expect(takenOff).toEqual(['1']))
  answerDialog(SEND)
  await both
  expect(next).not.toHaveBeenCalled()
  leave()
})

it('an operation that counts as a whole stays open while its outcome is in doubt', async () => {
  const { erp, takenOff } = boxes()
  const counts = {
    as: 'kilos',
    what: 'parada',
    sent: 7,
    onDone: (sent: number) => takenOff.push(`${sent}`),
  } as const
  // The step inside is accepted each time; what the operation returns decides about the whole.
  // `undefined` leaves it open, so the next one is asked about it. `false` is a definite no: the
  // last `stop(true)` runs unasked and takes 7 off once more.
  const stop = (result: boolean | undefined) =>
    erp.operation(
      async steps => {
        await steps.writeAction(replying({ Valor: true }))
        return result
      },
      { counts },
    )
  await stop(undefined)
  const again = stop(true)
  expect(shownDialog.value?.text).toContain('parada')
  answerDialog(SEND)
  await again
  expect(takenOff).toEqual(['7'])
  await stop(false)
  await stop(true)
  expect(takenOff).toEqual(['7', '7'])
})

it('asks once about a whole operation that still runs, whatever part of it is under way', async () => {
  const { erp, leave } = boxes()
  const counts = { as: 'marcaje' as const, what: 'Ana', sent: 1, entries: ['1'], onDone() {} }
  const clockIn = (call: () => Promise<Respuesta>) =>
    erp.operation(steps => steps.writeReply(call), { counts })
  const { call, reply } = pending<Respuesta>()
  const first = clockIn(call)
  await vi.waitFor(() => expect(call).toHaveBeenCalled())
  answerDialog(STOP_WAITING)
  await first

  const next = accepting()
  const again = clockIn(next)
  // One answer has to cover the operation and the write inside it, or the same tap would be asked
  // about twice. The late success is likewise told in a single dialog.
  answerDialog(SEND)
  await vi.waitFor(() => expect(next).toHaveBeenCalledOnce())
  await again
  expect(shownDialog.value).toBeUndefined()
  reply({ Valor: true, Mensaje: null })
  await vi.waitFor(() => expect(shownDialog.value?.text).toBe(t('common.unconfirmed.twice', { what: 'Ana' })))
  answerDialog()
  expect(shownDialog.value).toBeUndefined()
  leave()
})

// A refusal settles the operation at once. In the other row the reload succeeds and `look` finds
// nothing, which proves that it was not done. A question would leave the second `plan` waiting, so
// two sends show that none came.
it.each([
  ['refused', replying({ Valor: false, Mensaje: 'No' })],
  ['without a reply, once the reload shows what came of it', failing],
])('asks no more about a whole operation that was %s', async (_, call) => {
  const erp = useErpCall({ subject: 'planificacion:8', reload: async () => true })
  const send = vi.fn(call)
  const counts = { as: 'planificar', what: 'two', sent: 2, onDone() {}, look: async () => false } as const
  const plan = () => erp.operation(steps => steps.writeAction(send), { counts })
  await plan()
  while (answerDialog());
  await plan()
  expect(send).toHaveBeenCalledTimes(2)
})

// The first look, right after the lost reply, finds nothing; the one before the repeat gives
// `isThere`. `sends` counts the lost request too, so 1 means that the repeat was held back. In the
// last row the step has a name of its own: finding it proves `Desplanificar`, not the whole
// `Mover`, so the operator is still asked.
it.each([
  ['there by then', true, 1, undefined],
  ['still missing', false, 2, undefined],
  ['there by then, but only a part of it', true, 1, 'Registrado: Desplanificar'],
])(
  'what a look has not found is looked for again before the next one is sent: %s',
  async (_, isThere, sends, asked) => {
    const look = vi.fn(async () => isThere).mockResolvedValueOnce(false)
    const send = vi.fn(failing as () => Promise<Respuesta>)
    const counts = { as: 'planificar', what: 'Mover', sent: 2, onDone() {} } as const
    const what = asked && 'Desplanificar'
    const erp = useErpCall({ subject: 'planificacion:10' })
    const move = () => erp.operation(steps => steps.writeAction(send, { what, look }), { counts })
    await move()
    answerDialog()
    send.mockImplementation(accepting())
    const again = move()
    if (asked) await vi.waitFor(() => expect(shownDialog.value?.text).toContain(asked))
    answerDialog(DONE)
    await again
    expect(send).toHaveBeenCalledTimes(sends)
    const notSent = t('common.unconfirmed.notSentAgain', { what: 'Mover' })
    expect(shownToasts.value.some(({ text }) => text === notSent)).toBe(sends === 1)
  },
)

it('what shows that the work was done says nothing of a part with another name', async () => {
  const counts = { as: 'planificar', what: 'Mover', sent: 2, onDone() {}, look: async () => true } as const
  await useErpCall({ subject: 'planificacion:11' }).operation(
    async steps => {
      // This step has no name and so stands for `Mover`, which `look` finds done. The next one is
      // called `Orden`; the look does not cover it, and its failure is told.
      await steps.writeAction(failing)
      return steps.writeAction(failing, { what: 'Orden' })
    },
    { counts },
  )
  expect(shownDialog.value?.text).toBe(t('common.checkYourConnection'))
})

// The look cannot tell, so the question comes up. Once the operator says that it is done, the
// screen has to load once, because it still shows the state from before that work.
it.each(['writeAction', 'operation'] as const)('shows what the ERP has once "it is done": %s', async kind => {
  const look = async () => undefined
  const counts = { as: 'planificar', what: 'two', sent: 2, onDone() {}, look } as const
  await useErpCall({ subject: 'planificacion:9' }).writeAction(failing, { counts })
  while (answerDialog());
  const reload = vi.fn(async () => true)
  const erp = useErpCall({ subject: 'planificacion:9', reload })
  const again = (erp[kind] as typeof erp.writeAction)(failing, { counts })
  await vi.waitFor(() => expect(shownDialog.value?.kind).toBe('question'))
  answerDialog(DONE)
  await again
  expect(reload).toHaveBeenCalledOnce()
})

const allTold = () => [shownDialog.value?.text, ...shownToasts.value.map(({ text }) => text)].join('\n')

/** Looks, unplans a card and plans it elsewhere. Each request waits for its turn. */
function move(erp: ErpCall, last: unknown = { Valor: true }) {
  const requests = [pending<Respuesta>(), pending<Respuesta>(), pending<Respuesta>()] as const
  const [look, unplan, plan] = requests
  const isMoved = erp.operation(
    async steps => {
      if (!(await steps.readReply(look.call))) return
      if (!(await steps.writeAction(unplan.call, { what: 'Desplanificar' }))) return
      return steps.writeAction(plan.call, { what: 'Planificar' })
    },
    { what: 'Mover' },
  )
  // A request is made only after the one before it was answered, and a reply given too early is
  // lost. Hence the wait for each call; `last` is the answer to the final one alone.
  async function goOn(from = 0) {
    for (const request of requests.slice(from)) {
      await vi.waitFor(() => expect(request.call).toHaveBeenCalled())
      request.reply((request === plan ? last : { Valor: true }) as Respuesta)
    }
  }
  return { requests, isMoved, goOn }
}

// `held` is the request that hangs when the operator stops waiting. The caller gets `undefined`
// and a free screen at once, while the remaining requests are still sent one by one and the late
// success is told by the last step's name.
it.each([0, 1, 2])('goes on to its end although nobody waits since its request %i', async held => {
  const erp = useErpCall()
  const { requests, isMoved, goOn } = move(erp)
  for (const request of requests.slice(0, held)) {
    await vi.waitFor(() => expect(request.call).toHaveBeenCalled())
    request.reply({ Valor: true, Mensaje: null })
  }
  await vi.waitFor(() => expect(requests[held]?.call).toHaveBeenCalled())
  answerDialog(STOP_WAITING)
  expect(await isMoved).toBeUndefined()
  expect(erp.busy.value).toBe(false)
  expect(allTold()).toContain(t('common.unconfirmed.runsOn', { what: 'Mover' }))

  await goOn(held)
  await vi.waitFor(() =>
    expect(allTold()).toContain(t('common.unconfirmed.lateSuccess', { what: 'Planificar' })),
  )
})

it('tells what is done and what is not when it ends half way, and nobody waits', async () => {
  // The card has been unplanned when planning it is refused. The dialog must give both, or the
  // operator would not know that the card is now nowhere.
  const { isMoved, goOn } = move(useErpCall(), { Valor: false, Mensaje: 'Lleno' })
  answerDialog(STOP_WAITING)
  await isMoved
  await goOn()
  await vi.waitFor(() => expect(shownDialog.value?.text).toContain('Lleno'))
  expect(shownDialog.value?.text).toContain(t('common.unconfirmed.lateSuccess', { what: 'Desplanificar' }))
})

it('the end of an earlier operation closes the question about it, and lets the next one go', async () => {
  const { erp } = boxes()
  const [first, rest] = [pending<Respuesta>(), pending<boolean>()]
  const earlier = erp.operation(
    async steps => {
      await steps.writeAction(first.call)
      await steps.read(rest.call)
    },
    { what: 'Mover' },
  )
  answerDialog(STOP_WAITING)
  await earlier
  const next = accepting()
  const later = erp.writeAction(next, { what: 'Planificar' })
  // Answers the write but not the operation, which goes on reading. The later write stays held
  // back until `rest` has ended too, and then goes without anyone answering the question.
  first.reply({ Valor: true, Mensaje: null })
  await vi.waitFor(() => expect(rest.call).toHaveBeenCalled())
  expect(next).not.toHaveBeenCalled()
  rest.reply(true)
  await later
  expect(next).toHaveBeenCalledOnce()
})

it('sends nothing more after the sign-out, and the next sign-in tells what is missing', async () => {
  const { requests, isMoved } = move(useErpCall())
  const [look, unplan, plan] = requests
  look.reply({ Valor: true, Mensaje: null })
  await vi.waitFor(() => expect(unplan.call).toHaveBeenCalled())
  // Signs out while `unplan` is under way. Its reply may still come, but `plan` must not be sent.
  // Nothing is told at this point; `tellUnseenWork` does so later, and just once.
  endSession()
  await isMoved
  unplan.reply({ Valor: true, Mensaje: null })
  await new Promise(resolve => setTimeout(resolve))
  expect(plan.call).not.toHaveBeenCalled()
  expect(allTold()).not.toContain('Mover')

  tellUnseenWork()
  expect(shownDialog.value?.text).toMatch(/Mover.*Desplanificar/s)
  answerDialog()
  tellUnseenWork()
  expect(shownDialog.value).toBeUndefined()
})

it('tells at the next start what has failed just because the browser reloaded the page', async () => {
  const stored = () => webStorage.getItem('openWrites')
  let fail = () => {}
  void useErpCall().write(() => new Promise<boolean>((_, reject) => (fail = reject)), NAMED)
  await vi.waitFor(() => expect(stored()).toContain('Palé 7'))
  fail()
  for (let n = 0; n < 100; n++) await Promise.resolve() // Promises still run in a page that ends.
  const kept = stored()!
  // This page lives on and clears its record. `kept` is what a page that ended right after the
  // failure would have left, so it is put back before the restart is played.
  await vi.waitFor(() => expect(stored()).not.toContain('Palé 7'))
  webStorage.setItem('openWrites', kept)
  // Importing again gives modules with an empty memory, so what they know of the write must come
  // from storage. The dialogs need a new import too, since the old ones belong to the earlier
  // instance.
  vi.resetModules()
  const { tellUnseenWork } = await import('./useErpCall')
  const { shownDialog, answerDialog } = await import('@/js/common/feedback/dialogs')
  tellUnseenWork()
  expect(shownDialog.value?.text).toContain('Sin respuesta: Palé 7')
  answerDialog()
  await vi.waitFor(() => expect(stored()).not.toContain('Palé 7'))
})

it('tells after a restart what was under way, and still asks about what counts', async () => {
  const { send } = boxes()
  useAppConfigStore().userLoginData = { UserName: 'Ana', loginDate: new Date() }
  void send('Caja 7', () => new Promise(() => {}))
  void useErpCall().write(() => new Promise<boolean>(() => {}), NAMED)
  // This operation has only read, so after the restart it is told as not sent, while the two
  // writes are told as without a reply.
  void useErpCall().operation(steps => steps.read(() => new Promise(() => {})), { what: 'Palé 8' })
  await vi.waitFor(() => expect(webStorage.getItem('openWrites')).toContain('Palé 8'))
  vi.resetModules()
  const { tellUnseenWork, openWrites } = await import('./useErpCall')
  const { shownDialog, answerDialog } = await import('@/js/common/feedback/dialogs')
  tellUnseenWork()
  for (const ending of ['Sin respuesta: Caja 7', 'Sin respuesta: Palé 7', 'No se ha enviado: Palé 8']) {
    expect(shownDialog.value?.text).toMatch(new RegExp(`Ana.*${ending}`, 's'))
    answerDialog()
  }
  // Telling does not settle what counts: the boxes stay open, so the next tap on this line is
  // still asked about them.
  expect(openWrites('cajas', 'linea:1')).toHaveLength(1)
})

it('still asks about what the version before has kept, and tells it', async () => {
  const write = { as: 'cajas', subjects: 'linea:1', what: 'Caja 7', sent: 7, at: 0, stage: 'waiting' }
  const whole = { ...write, as: 'pale', what: 'Palé 7', endings: { 'Caja 8': 'done' } }
  // In this older shape a part is an entry of its own, marked `isPart`, and its outcome stands in
  // the whole's `endings`. The part must not be asked about or told by itself: `Caja 8` appears
  // once, under `Palé 7`.
  const writes = [write, whole, { ...write, what: 'Caja 8', isPart: true }]
  const STORAGE = '@tillora/common/storage/webStorage'
  vi.doMock(STORAGE, async original => ({
    ...(await original<object>()),
    readRecord: (key: string) => (key === 'openWrites' ? { writes, unseen: [] } : undefined),
  }))
  onTestFinished(() => vi.doUnmock(STORAGE))
  vi.resetModules()
  const { tellUnseenWork, openWrites } = await import('./useErpCall')
  const { shownDialog, answerDialog } = await import('@/js/common/feedback/dialogs')
  expect(openWrites('cajas', 'linea:1').map(({ what }) => what)).toEqual(['Caja 7'])
  tellUnseenWork()
  for (const ending of ['Sin respuesta: Caja 7', 'Registrado: Caja 8']) {
    expect(shownDialog.value?.text).toContain(ending)
    answerDialog()
  }
  expect(shownDialog.value).toBeUndefined()
})

// `released` resolves once the screen waits no longer, `ended` with the real outcome. A tap beside
// a running one is `notBegun`. Work that returns without having sent a write is `unsent`, and
// keeps its result.
it('tells how a tap has gone, also once the screen waits no longer', async () => {
  const erp = useErpCall({ subject: 'pale:7' })
  const tap = (call: () => Promise<Respuesta>) => erp.begin(steps => steps.writeAction(call), NAMED)
  const { call, reply } = pending<Respuesta>()
  const slow = tap(call)
  expect(await tap(accepting()).ended).toEqual({ how: 'notBegun' })
  answerDialog(STOP_WAITING)
  await slow.released
  reply({ Valor: true, Mensaje: null })
  expect(await slow.ended).toMatchObject({ how: 'done', result: { Valor: true } })
  expect(await tap(replying({ Valor: false, Mensaje: 'No' })).ended).toEqual({ how: 'refused' })
  expect(await tap(failing).ended).toEqual({ how: 'unanswered' })
  expect(await erp.begin(async () => 'No', NAMED).ended).toEqual({ how: 'unsent', result: 'No' })
})

// Only what `judgedBy` picks can stop the write. `marca` is not part of it, so A turning into B
// passes, and the write gets the freshly read B. An empty value counts too and is shown as a dash;
// `null` means that the order is gone.
it.each([
  ['as it was', { pales: 3, marca: 'B' }, undefined, 1],
  ['filled in', { pales: 3, marca: 'A', muelle: 'Sur' }, /Muelle: – → Sur/, 0],
  ['changed', { pales: 1, marca: 'A' }, /Pedido 7.*Palés: 3 → 1/s, 0],
  ['gone', null, t('common.onNow.gone'), 0],
])('a write goes out only on what the operator has judged by: %s', async (_, now, told, sends) => {
  const reload = vi.fn()
  const [erp, write] = [useErpCall({ reload }), vi.fn(async (marca?: string) => marca)]
  const shown = { pales: 3, marca: 'A', muelle: '' }
  await erp.operation(
    async steps => {
      const judgedBy = ({ pales, muelle }: typeof shown) => ({ Palés: pales, Muelle: muelle })
      const read = () => steps.read(async () => now as typeof shown | null)
      const basis = await steps.onNow({ read, shown, judgedBy })
      if (basis) await steps.write(() => write(basis.marca))
    },
    { what: 'Pedido 7' },
  )
  expect(write.mock.calls).toEqual(sends ? [['B']] : [])
  expect(reload).toHaveBeenCalledTimes(sends ? 0 : 1)
  expect(shownDialog.value?.text ?? '').toMatch(told ?? /^$/)
})

it('asks about a difference that is there again although the screen has loaded since', async () => {
  const load = pending<void>()
  const erp = useErpCall({ reload: load.call })
  await sleep(5) // Nobody taps in the same millisecond.
  const write = vi.fn(async (pales: number) => pales)
  let read = async () => 1
  const plan = () =>
    erp.operation(
      async steps => {
        const judgedBy = (pales: number) => ({ Palés: pales })
        const pales = await steps.onNow({ read: () => steps.read(read), shown: 3, judgedBy })
        if (pales) await steps.write(() => write(pales))
      },
      { what: 'Pedido 9' },
    )
  // One button means that the difference can be acknowledged but not overruled. That holds as long
  // as the screen has not loaded since, and also when it loads during the tap, because the
  // operator tapped on what was shown before.
  async function expectRefusal() {
    await plan()
    expect(shownDialog.value?.buttons).toHaveLength(1)
    answerDialog()
  }
  await expectRefusal()
  await expectRefusal() // The screen has not loaded yet.
  read = async () => {
    load.reply()
    await sleep(0)
    return 1
  }
  await expectRefusal() // It has, but only during the tap.
  await vi.waitFor(async () => {
    // Tapped again until the load counts as earlier than the tap. The dialog then has a further
    // button, the last one, to go on anyway, and the write gets the 3 that was shown, not the 1
    // that was read.
    void plan()
    await vi.waitFor(() => expect(shownDialog.value?.text).toContain('Palés: 3 → 1'))
    answerDialog(shownDialog.value!.buttons!.length - 1)
    expect(await write.mock.results[0]?.value).toBe(3)
  })
})

it('a write may have words of its own for what speaks against it', async () => {
  const write = vi.fn(replying({ Valor: true }))
  const count = (stock: number) =>
    useErpCall().operation(
      async steps => {
        // `false` lets the write go; a text stops it and is shown below the operation's name. A
        // stock of 4 is stopped, 3 passes.
        const objection = (now: number) => now !== 3 && 'Cuente de nuevo'
        if (await steps.onNow({ read: () => steps.read(async () => stock), objection }))
          await steps.writeAction(write)
      },
      { what: 'Cera' },
    )
  await count(4)
  expect(shownDialog.value?.text).toBe('Cera\n\nCuente de nuevo')
  expect(write).not.toHaveBeenCalled()
  await count(3)
  expect(write).toHaveBeenCalledOnce()
})

it('names the user who has sent what still runs', async () => {
  useAppConfigStore().userLoginData = { UserName: 'Ana', loginDate: new Date() }
  const erp = useErpCall({ subject: 'punto:1' })
  const first = erp.write(() => new Promise<true>(() => {}), NAMED)
  answerDialog(STOP_WAITING)
  await first
  void erp.write(async () => true, { what: 'Palé 8' })
  expect(shownDialog.value?.text).toMatch(/Ana:\nPalé 7/)
})

it('prints beside whatever else is done', async () => {
  const erp = useErpCall({ subject: 'pale:7' })
  const { call, reply } = pending<Respuesta>()
  const printed = erp.print(call, NAMED)
  expect(shownToasts.value.map(({ text }) => text)).toEqual([t('common.printing')])
  // Same subject as the print that is still pending: printing takes no lock and brings up no
  // question.
  expect(await erp.writeAction(accepting(), NAMED)).toBeDefined()
  reply({ Valor: true, Mensaje: null })
  expect(await printed).toBe(true)
})

it('tells one lost connection once, in whatever order its calls fail', async () => {
  const erp = useErpCall()
  const byToast = { tellFailure: toastConnectionFailed }
  // The dialog comes between two toasts. It must win over the one before it as well as the one
  // after it, so that one lost connection is told once.
  await Promise.all([erp.read(failing, byToast), erp.read(failing), erp.read(failing, byToast)])
  expect(shownDialog.value?.text).toBe(t('common.checkYourConnection'))
  expect(shownToasts.value.filter(toast => toast.isFailure)).toEqual([])
})

it('lets the compiler keep envelopes out of `write`', async () => {
  const { write } = useErpCall()
  // @ts-expect-error -- upper case
  await write(replying({ Valor: true }), NAMED)
  // @ts-expect-error -- lower case
  await write(async () => ({ valor: true, mensaje: null }), NAMED)
})
