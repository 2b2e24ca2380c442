import type { Respuesta } from '@tillora/common/respuesta'
import { afterEach, expect, it, vi } from 'vitest'
import { createApp, effectScope } from 'vue'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { answerDialog, shownDialog } from '@/js/common/feedback/dialogs'
import { endSession } from '@/js/common/session'
import { shownToasts } from '@/js/common/feedback/toasts'
import { t } from '@/js/i18n'
import { createStores } from '@/js/stores/pinia'
import { isUnconfirmed, toastConnectionFailed, useErpCall, type ErpCall } from './useErpCall'

/** A call whose reply the test gives when it likes. */
function pending<Reply>() {
  let reply: (value: Reply) => void = () => {}
  const call = vi.fn(() => new Promise<Reply>(resolve => (reply = resolve)))
  return { call, reply: (value: Reply) => reply(value) }
}
const replying = (body: unknown) => async () => body as Respuesta
const failing = () => Promise.reject(new Error('Network Error'))
const pressBack = () => answerDialog()

afterEach(() => {
  while (answerDialog());
})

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
  const first = erp.writeAction(call)
  pressBack()
  await erp.writeAction(call)
  expect(call).toHaveBeenCalledOnce()
  expect(shownToasts.value.at(-1)?.text).toBe(t('common.stillWaiting'))

  BkNotification.Alert('Unread')
  reply({ Valor: true, Mensaje: 'no JSON' })
  expect(await first).toMatchObject({ Valor: true })
  expect(shownDialog.value?.text).toBe('Unread')
  expect(erp.busy.value).toBe(false)
})

it('reloads after a write without a reply, before the next one can start', async () => {
  const erp = useErpCall()
  const reload = vi.fn(() => erp.busy.value)
  await erp.writeAction(replying({ Valor: false, Mensaje: 'No' }), { reload })
  expect(reload).not.toHaveBeenCalled()
  await erp.writeAction(failing, { reload })
  expect(reload).toHaveReturnedWith(true)
})

it('sends no write once the operation has been cancelled', async () => {
  const { call, reply } = pending<boolean>()
  const finish = vi.fn(async () => true)
  const done = useErpCall().operation(async erp => {
    await erp.read(call, { cancellable: true })
    await erp.write(finish)
  })
  pressBack()
  reply(true)
  await done
  expect(finish).not.toHaveBeenCalled()
  expect(shownToasts.value.at(-1)?.text).toBe('Proceso cancelado.')
})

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
  expect(await useErpCall()[kind as 'writeAction'](replying(body))).toEqual(given)
  expect(shownDialog.value?.text).toBe(told)
})

it('keeps a subject locked for the next page until the reply is there and that page has reloaded', async () => {
  const [first, second] = [effectScope(), effectScope()]
  const [hanging, reloading] = [pending<Respuesta>(), pending<void>()]
  const late = first.run(() => useErpCall({ subject: 'punto:1' }))!.writeAction(hanging.call)
  first.stop()
  const erp = second.run(() => useErpCall({ subject: 'punto:1', reload: reloading.call }))!
  const again = vi.fn(async () => true)

  await erp.write(again)
  expect(await erp.write(async () => true, { subject: 'punto:2' })).toBeDefined()
  hanging.reply({ Valor: true, Mensaje: '' })
  await late
  await erp.write(again)
  expect(again).not.toHaveBeenCalled()

  reloading.reply()
  await vi.waitUntil(() => !erp.busy.value)
  await erp.write(again)
  expect(again).toHaveBeenCalledOnce()
  expect(reloading.call).toHaveBeenCalledOnce()
  second.stop()
})

it.each([
  ['cancel', 0, { sends: 0, cleared: [], stillUnconfirmed: true }],
  ['done', 1, { sends: 0, cleared: [[['a']]], stillUnconfirmed: false }],
  ['send again', 2, { sends: 1, cleared: [], stillUnconfirmed: false }],
])('asks before it repeats a write without a verdict: %s', async (_, button, expected) => {
  localStorage.clear()
  createApp({}).use(createStores())
  const erp = useErpCall()
  const onAlreadyDone = vi.fn()
  await erp.writeAction(failing, {
    askBeforeRepeat: { key: 'k', what: '1 caja', sent: ['a'], onAlreadyDone },
  })
  answerDialog()

  createApp({}).use(createStores()) // A restart.
  const call = vi.fn(replying({ Valor: true }))
  const repeated = erp.writeAction(call, { askBeforeRepeat: { key: 'k', sent: ['a', 'b'], onAlreadyDone } })
  expect(shownDialog.value?.text).toContain('1 caja')
  answerDialog(button)
  await repeated
  expect({
    sends: call.mock.calls.length,
    cleared: onAlreadyDone.mock.calls,
    stillUnconfirmed: isUnconfirmed('k'),
  }).toEqual(expected)
})

it('tells one lost connection once, in whatever order its calls fail', async () => {
  const erp = useErpCall()
  const byToast = { tellFailure: toastConnectionFailed }
  await Promise.all([erp.read(failing, byToast), erp.read(failing), erp.read(failing, byToast)])
  expect(shownDialog.value?.text).toBe(t('common.checkYourConnection'))
  expect(shownToasts.value.filter(toast => toast.isFailure)).toEqual([])
})

it('lets the compiler keep envelopes out of `write`', async () => {
  const { write } = useErpCall()
  // @ts-expect-error -- upper case
  await write(replying({ Valor: true }))
  // @ts-expect-error -- lower case
  await write(async () => ({ valor: true, mensaje: null }))
})
