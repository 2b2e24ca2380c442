/*
 * Feeds canned replies to the two request functions and checks how they tell records, nothing
 * found, a refusal and a source that gave up apart. Null stands for nothing found and undefined
 * for given up, so the exact value matters. The last tests follow a text from the code search to
 * the list, where the fields searched depend on whether there was a code search at all.
 */
import { expect, it, vi } from 'vitest'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { requestList, requestMatches } from './searchRequests'
import type { SearchReply } from './searchTypes'

/**
 * Its own `Valor` of false would look like a refusal, were it not for the `Id`, which no envelope
 * has.
 */
const lemon = { Id: 1, Codigo: 120, Nombre: 'Limón', Valor: false }
const orange = { Id: 2, Codigo: 130, Nombre: null, Valor: true }
type Fruit = typeof lemon | typeof orange

const envelope = (carga: unknown, Valor = true) => ({ Valor, Mensaje: JSON.stringify(carga) })
const answering = (reply: unknown) => async () => reply as SearchReply<Fruit>

// An empty list inside an accepted envelope stays a list, while a bare one becomes null.
it.each([
  ['a list', [lemon, orange], [lemon, orange]],
  ['one record, even with a Valor of its own', lemon, [lemon]],
  ['an envelope with one record', envelope(lemon), [lemon]],
  ['an envelope with an empty list, which is offered', envelope([]), []],
  ['an empty list as nothing found', [], null],
  ['a refusal as nothing found', { Valor: false, Mensaje: 'No existe' }, null],
  ['no reply as given up', undefined, undefined],
  ['null as given up', null, undefined],
])('a code search reads %s', async (_, reply, matches) => {
  expect(await requestMatches<Fruit>({ endPointForCodeSearch: answering(reply) }, 'x')).toEqual(matches)
})

// Accepted replies without records must throw, or they would pass for an empty result.
it.each([[{ Valor: true, Mensaje: '' }], [{ Valor: true, Mensaje: 'Vale' }], ['Vale']])(
  '%j is unreadable',
  async reply => {
    await expect(requestMatches<Fruit>({ endPointForCodeSearch: answering(reply) }, 'x')).rejects.toThrow()
    await expect(requestList<Fruit>({ endPointForList: answering(reply) })).rejects.toThrow()
  },
)

it('a listing ends without records when its source gives up', async () => {
  expect(await requestList<Fruit>({ endPointForList: answering(null) })).toBeUndefined()
})

it('a listing takes the list of a refusal, and tells the reason of one without', async () => {
  const tell = vi.spyOn(BkNotification, 'Failure')
  // The refused envelope still carries a readable list, so that is returned and no toast appears.
  expect(await requestList<Fruit>({ endPointForList: answering(envelope([lemon], false)) })).toEqual([lemon])
  expect(tell).not.toHaveBeenCalled()
  const refusal = { Valor: false, Mensaje: 'Sin permiso' }
  expect(await requestList<Fruit>({ endPointForList: answering(refusal) })).toBeUndefined()
  expect(tell).toHaveBeenCalledWith('Sin permiso')
})

// `Valor` is the third field and is not searched, so 'true' finds nothing. A null name is compared
// as an empty text, not as the word 'null'.
it.each([
  ['LIM', [lemon]],
  ['13', [orange]],
  ['null', null],
  ['true', null],
])('without a code search, "%s" is looked for in the first two shown fields', async (text, matches) => {
  const endPointForList = answering([lemon, orange])
  const propertyEntityShownInput = ['Codigo', 'Nombre', 'Valor'] as const
  expect(await requestMatches<Fruit>({ endPointForList, propertyEntityShownInput }, text)).toEqual(matches)
})

it('a name that the code search does not find is looked for in the list, but no part of a code', async () => {
  const source = {
    endPointForCodeSearch: answering({ Valor: false, Mensaje: 'No existe' }),
    endPointForList: answering([lemon, orange]),
    findsCodesOnly: true,
  }
  expect(await requestMatches<Fruit>(source, 'limon')).toEqual([lemon])
  // 13 is part of the code 130, but after a code search only `Nombre` is looked at.
  expect(await requestMatches<Fruit>(source, '13')).toBeNull()
  const isTyped = false // A label, whose code the source takes like a typed one.
  // The name would match in the list, yet a text that was not typed ends with the code search.
  expect(await requestMatches<Fruit>(source, 'limón', false, isTyped)).toBeNull()
})
