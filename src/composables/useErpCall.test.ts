import type { Respuesta } from '@tillora/common/respuesta'
import { afterEach, expect, it, vi } from 'vitest'
import { effectScope } from 'vue'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { answerDialog, shownDialog } from '@/js/common/feedback/dialogs'
import { endSession } from '@/js/common/session'
import { shownToasts } from '@/js/common/feedback/toasts'
import { t } from '@/js/i18n'
import { useErpCall, type ErpCall } from './useErpCall'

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
