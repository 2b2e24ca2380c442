/*
 * Checks how replies are judged, from the HTTP status up to refused lists. The first two tests
 * stub the global fetch and install the stores first, because request reads the access token from
 * a store whenever it creates a client. The last one feeds promises straight into asList and
 * asListOrNone.
 */
import { afterEach, expect, it, vi } from 'vitest'
import { createApp } from 'vue'
import { createStores } from '@/js/stores/pinia'
import { isAccepted } from '@/js/common/erp/runTap'
import { asList, request } from './api'
import { asListOrNone } from './asListOrNone'
import { callDeleteLinesExpedition } from './expeditions/loadingOrders'

afterEach(() => void vi.unstubAllGlobals())

it.each([
  [201, true],
  [204, true],
  [304, false],
  [500, false],
])('takes status %i for an answer: %s', async (status, isAnswer) => {
  // The body is null because a Response with status 204 or 304 may not be built with one.
  createApp({}).use(createStores())
  vi.stubGlobal('fetch', async () => new Response(null, { status }))
  const [{ status: outcome }] = await Promise.allSettled([request({ url: 'http://erp/api/a' })])
  expect(outcome === 'fulfilled').toBe(isAnswer)
})

it.each([
  ['', true],
  ['true', true],
  ['null', false],
])(`takes the reply "%s" to the deletion of a load's line for done: %s`, async (body, isDone) => {
  createApp({}).use(createStores())
  vi.stubGlobal('fetch', async () => new Response(body))
  expect(isAccepted(await callDeleteLinesExpedition([]))).toBe(isDone)
})

// The refusal is no array, so asList throws with it as the cause, and asListOrNone turns that
// cause into []. 'junk' is no refusal, so the error goes on and the catch yields undefined.
it.each([
  ['a refusal', { Valor: false, Mensaje: 'No hay' }, []],
  ['a page of the Wi-Fi', 'junk', undefined],
])('a list that may be refused because there is none, answered by %s', async (_, reply, rows) => {
  const list = asListOrNone(asList(Promise.resolve(reply as never)))
  expect(await list.catch(() => undefined)).toEqual(rows)
})
