/*
 * Checks that 'configuration' leaves the store's missing list after a successful call and is back
 * after a failed one, which works because `getInitialConfig` adds it before each request and
 * clears it only once an answer has come.
 */
import { createPinia, setActivePinia } from 'pinia'
import { expect, it, vi } from 'vitest'
import { useContractsStore } from '@/js/stores/contracts'
import { getInitialConfig } from './initialConfig'
import { callInitialConfig } from './operations'

vi.mock('./operations', () => ({ callInitialConfig: vi.fn(), detailOf: () => undefined }))

it('is missing again when a later sign-in does not get it', async () => {
  setActivePinia(createPinia())
  const store = useContractsStore()
  vi.mocked(callInitialConfig).mockResolvedValueOnce({ Valor: true, Mensaje: null, Tag: {} })
  await getInitialConfig()
  expect(store.missing).not.toContain('configuration')

  vi.mocked(callInitialConfig).mockRejectedValueOnce(new Error('503'))
  await getInitialConfig()
  expect(store.missing).toContain('configuration')
})
