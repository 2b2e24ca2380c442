/*
 * Posts usage events to the provider that the deployment names. The setters only change state;
 * logEvent puts that state into a body at once, then waits for the address and sends. The switch
 * and the client id lie in localStorage and outlast a reload, while the user and the screen do
 * not.
 */
import { readDeployment } from '@/js/services/deployment'
import { logError } from '@/js/utils/log'
import type { Analytics } from '../analytics'
import { http } from './http'

const SWITCHED_OFF = 'analyticsSwitchedOff'
const CLIENT_ID = 'analyticsClientId'

/**
 * Keeps the promise rather than its result, so that events logged at the same time share one read.
 */
let deployment: ReturnType<typeof readDeployment> | undefined
let screenName: string | undefined
let userId: string | undefined
const userProperties: Record<string, { value: string }> = {}

/** Undefined while nothing may be sent. */
async function providerUrl() {
  const { analytics } = await (deployment ??= readDeployment())
  return localStorage.getItem(SWITCHED_OFF) ? undefined : analytics?.url
}

/** In the form of the Measurement Protocol, which many providers take. A lost report is not sent again. */
async function report(name: string, properties: object) {
  // Built before the first await, with the user properties copied, so what is set while the
  // address is awaited counts only for later events. A screen_name among the properties wins over
  // the current one.
  const body = {
    user_id: userId,
    user_properties: { ...userProperties },
    events: [{ name, params: { screen_name: screenName, ...properties } }],
  }
  const url = await providerUrl()
  // An empty address counts as none.
  if (!url) return
  const clientId = localStorage.getItem(CLIENT_ID) ?? crypto.randomUUID()
  localStorage.setItem(CLIENT_ID, clientId)
  await http.fetch(url, {
    method: 'POST',
    headers: { 'Content-Type': 'application/json' },
    body: JSON.stringify({ client_id: clientId, ...body }),
  })
}

export const analytics: Analytics = {
  setCollectionEnabled: enabled =>
    enabled ? localStorage.removeItem(SWITCHED_OFF) : localStorage.setItem(SWITCHED_OFF, 'true'),
  isCollectionEnabled: async () => !!(await providerUrl()),
  logEvent: (name, properties) => void report(name, properties).catch(logError),
  setScreenName: name => void (screenName = name),
  setUserId: id => void (userId = id),
  setUserProperty: (name, value) => void (userProperties[name] = { value }),
}
