/*
 * Runs the loading of the configuration parameters against a mocked service with three outcomes: a
 * reply, a rejection, and a reply that arrives once the session has ended. Each row names the
 * parameter value and the number of toasts expected afterwards. The preloader must be showing
 * while the call runs and be gone at the end, whatever the outcome.
 */
import { resetParams, useParamRef } from '@tillora/params'
import { createPinia, setActivePinia } from 'pinia'
import { expect, it, vi } from 'vitest'
import { shownDialog } from '@/js/common/feedback/dialogs'
import { dropToasts, shownToasts } from '@/js/common/feedback/toasts'
import { endSession } from '@/js/common/session'
import { callGetConfigurationParameters } from '@/js/services/shell/parametros'
import { useLoadConfigurationParameters } from './useLoadConfigurationParameters'

vi.mock('@/js/services/shell/parametros')
setActivePinia(createPinia())

const reply = [{ Codigo: 'PermitirEstablecerEntornoDeTrabajo', LugarDefinicionParametro: 1, Valor: 'SI' }]

it.each([
  ['loads the values', async () => reply, true, 0],
  ['tells a failure', () => Promise.reject(new Error('offline')), false, 1],
  ['drops a reply that comes after the sign-out', async () => (endSession(), reply), false, 0],
])('%s, and closes its preloader', async (_, call, expected, toasts) => {
  // Parameters and toasts outlive a single row, so the value loaded by the first would otherwise
  // make the second look successful.
  resetParams()
  dropToasts()
  vi.mocked(callGetConfigurationParameters).mockImplementation(call)
  const loading = useLoadConfigurationParameters().loadConfigurationParameters()
  // Checked before the await, since the preloader opens in the synchronous part of the call.
  expect(shownDialog.value?.kind).toBe('preloader')
  await loading
  const { value } = useParamRef('PermitirEstablecerEntornoDeTrabajo')
  expect([value, shownDialog.value]).toEqual([expected, undefined])
  expect(shownToasts.value).toHaveLength(toasts)
})
