/*
 * Checks what analytics posts under a given deployment, with the HTTP client replaced by a spy.
 * The cases go through reportWith, which loads the module anew, because it keeps the deployment,
 * the user and the screen in module variables.
 */
import { expect, it, vi } from 'vitest'

const fetch = vi.hoisted(() => vi.fn())
vi.mock('./http', () => ({ http: { fetch } }))
vi.mock('@/js/utils/log', () => ({ logError: console.error }))

const url = 'https://provider.example/collect'

async function reportWith(deployment: object, enabled: boolean) {
  vi.resetModules()
  vi.doMock('@/js/services/deployment', () => ({ readDeployment: async () => deployment }))
  fetch.mockClear()
  const { analytics } = await import('./analytics')
  analytics.setCollectionEnabled(enabled)
  analytics.setUserId('A1-7')
  analytics.setUserProperty('username', 'ana')
  analytics.setScreenName('Login')
  analytics.logEvent('Login', { item_id: 'Login' })
  // Comes after the event but before its report goes out. A report that read the screen name too
  // late would carry /later/.
  analytics.setScreenName('/later/')
  // logEvent gives no promise to await. The timer fires after the promise steps already queued, so
  // a report has reached fetch by then.
  await new Promise(resolve => setTimeout(resolve))
  return analytics.isCollectionEnabled()
}

it.each([
  ['without a provider', {}, true],
  ['with the empty sample', { analytics: { url: '' } }, true],
  ['when switched off', { analytics: { url } }, false],
])('sends nothing %s', async (_, deployment, enabled) => {
  expect(await reportWith(deployment, enabled)).toBe(false)
  expect(fetch).not.toHaveBeenCalled()
})

it('sends an event with the user and the screen of its moment', async () => {
  expect(await reportWith({ analytics: { url } }, true)).toBe(true)
  expect(fetch).toHaveBeenCalledExactlyOnceWith(url, expect.objectContaining({ method: 'POST' }))
  expect(JSON.parse(fetch.mock.calls[0]![1].body)).toEqual({
    client_id: expect.any(String),
    user_id: 'A1-7',
    user_properties: { username: { value: 'ana' } },
    events: [{ name: 'Login', params: { screen_name: 'Login', item_id: 'Login' } }],
  })
})
