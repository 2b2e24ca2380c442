/*
 * Runs the whole migration against real stores and web storage, then checks what is left under
 * each key. Every case fills the storage first and starts the app's modules afresh, since stores
 * read their records when they are created.
 */
import { beforeEach, expect, it, vi } from 'vitest'

async function start(entries: Record<string, string>) {
  for (const [key, text] of Object.entries(entries)) localStorage.setItem(key, text)
  // Without this, the second case would get the Pinia and stores of the first, already filled.
  vi.resetModules()
  const [{ createApp }, { pinia }] = await Promise.all([import('vue'), import('@/js/stores/pinia')])
  createApp({}).use(pinia)
  await (await import('./migrateStoredState')).migrateStoredState()
}

const stored = (key: string) => JSON.parse(localStorage.getItem(key) ?? 'null')

vi.setConfig({ testTimeout: 30_000 }) // The first start compiles the modules.
beforeEach(() => localStorage.clear())

it('moves the fields that the stores still have, and the server address', async () => {
  const legacy = {
    APPConfigStore: { loginNeeded: false, urlApp: 'http://erp', logoApp: 'dropped' },
    Contracts: { lastSyncEntities: '41', gone: 1 },
    Expeditions: 'no record',
    presencestore: { selectedWorker: { Id: 1 } },
  }
  await start({ vuex: JSON.stringify(legacy) })
  expect(stored('appConfig').loginNeeded).toBe(false)
  expect(stored('localSettings')).toMatchObject({ 'App.URLWebService': 'http://erp', 'App.Logo': null })
  // `gone` is no field of the store and is dropped; `lastSyncMasterData` was not in the old record
  // and keeps its default.
  expect(stored('contracts')).toEqual({
    lastSyncMasterData: '',
    lastSyncEntities: '41',
    missing: expect.any(Array),
  })
  // The old key is `presencestore`, which does not match `PresenceStore` in its capitals, so the
  // worker is not taken over.
  expect(stored('presence').selectedWorker).toBe(null)
  expect(stored('vuex')).toBe(null)
})

// The last column is the number of logged errors: a null record ends quietly, while a broken one
// throws and is caught once.
it.each([
  ['the stores are in use', { appConfig: '{}', vuex: '{"Contracts":{"lastSyncEntities":"41"}}' }, 0],
  ['the old record is null', { vuex: 'null' }, 0],
  ['the old record is broken', { vuex: '{"Contracts":' }, 1],
])('changes nothing when %s', async (_, entries, errors) => {
  const consoleError = vi.spyOn(console, 'error').mockImplementation(() => {})
  await start(entries)
  expect({ ...localStorage }).toEqual(entries)
  expect(consoleError).toHaveBeenCalledTimes(errors)
})
