// @vitest-environment node
import axios from 'axios'
import { beforeEach, expect, it, vi } from 'vitest'
import { http } from './http'

const request = vi.hoisted(() => vi.fn())
vi.mock('@capacitor/core', () => ({ CapacitorHttp: { request } }))
// http leaves requests to the page's own origin to the web's fetch. This origin differs from that
// of erp:81, so the requests here go through the shell.
vi.stubGlobal('location', new URL('https://localhost'))

const JSON_TYPE = 'application/json; charset=utf-8'

/**
 * The fetch adapter of axios calls http.fetch in place of the global one, so each test runs from
 * an axios request to an axios answer.
 */
const client = axios.create({
  adapter: 'fetch',
  env: { fetch: http.fetch },
  baseURL: 'http://erp:81',
  headers: { Authorization: 'token', 'Content-Type': 'application/json' },
})
/**
 * The header's name is in capitals because http has to find it in any case.
 */
const answer = (status: number, type: string, data: unknown) =>
  request.mockResolvedValue({ status, data, headers: { 'CONTENT-TYPE': type } })

beforeEach(() => void request.mockReset())

// No body and null are different: the first leaves data undefined, the second is sent as the text
// null.
it.each([
  ['GET', undefined, undefined],
  ['POST', undefined, undefined],
  ['POST', null, 'null'],
  ['DELETE', [{ Nombre: 'Caña' }], '[{"Nombre":"Caña"}]'],
])('sends a %s with the body %j as it is, on a connection of its own', async (method, data, sent) => {
  answer(200, JSON_TYPE, {})
  await client.request({ method, url: '/a', params: { q: 'ñ&' }, data })
  expect(request.mock.calls[0]![0]).toMatchObject({
    method,
    url: 'http://erp:81/a?q=%C3%B1%26',
    data: sent,
    headers: { authorization: 'token', 'content-type': 'application/json', Connection: 'close' },
  })
})

// The shell's JSON texts come without quotes. Quoted again and parsed, the token loses its escapes
// and 123 stays a text. The web page has quotes of its own, which break the parse, so it passes
// unchanged. A 204 needs a null body, since Response throws on any other.
it.each([
  ['a record', 200, JSON_TYPE, { Valor: true, Tag: null }, { Valor: true, Tag: null }],
  ['null', 200, JSON_TYPE, null, null],
  ['a token with escapes', 200, JSON_TYPE, 'a\\u002Bb\\/c', 'a+b/c'],
  ['a token of digits', 200, JSON_TYPE, '123', '123'],
  ['a web page that calls itself JSON', 200, JSON_TYPE, '<a href="/">', '<a href="/">'],
  ['a bare text', 200, 'text/plain', 'Y2HD\nsWE=\n', 'caña'],
  ['no content', 204, '', '', ''],
  ['a refusal', 400, JSON_TYPE, { Mensaje: 'No' }, { Mensaje: 'No' }],
  ['an error page', 500, 'text/html', '<h1>Caído', '<h1>Caído'],
])('reads %s', async (_, status, type, fromShell, data) => {
  answer(status, type, fromShell)
  // With validateStatus null, axios gives a 400 or 500 as an answer instead of an error.
  expect(await client.get('/a', { validateStatus: null })).toMatchObject({ status, data })
})

it('keeps the bytes of a download', async () => {
  answer(200, 'application/pdf', 'AP+A')
  const { data } = await client.get('/a', { responseType: 'arraybuffer' })
  // The bytes 255 and 128 are not valid UTF-8 here, so a detour through text would change them.
  expect([...new Uint8Array(data)]).toEqual([0, 255, 128])
})

it('fails without a second try when the reply is lost', async () => {
  request.mockRejectedValue(new Error('unexpected end of stream'))
  await expect(client.get('/a')).rejects.toSatisfy(error => axios.isAxiosError(error) && !error.response)
  expect(request).toHaveBeenCalledOnce()
})
