/*
 * Runs the settings as an app on a device would: each test fills localStorage, loads the modules
 * afresh and then looks at what is stored. The cases cover assignment, completing an incomplete
 * set, the two kinds of reset, the move from the old stores, and full storage. Because the state
 * lives in the modules, a second start within a test stands for a restart.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { computed } from 'vue'

/**
 * Gives null while nothing has been stored.
 */
const stored = () => JSON.parse(localStorage.getItem('localSettings') ?? 'null')

/** A start of the app on a device that holds these entries. */
function start(entries: Record<string, unknown> = {}) {
  // Strings go in as they are, which lets a test store broken JSON.
  for (const [key, value] of Object.entries(entries))
    localStorage.setItem(key, typeof value === 'string' ? value : JSON.stringify(value))
  // Without this, the import would return the modules already loaded, with their old values in
  // memory.
  vi.resetModules()
  return import('./index')
}

vi.setConfig({ testTimeout: 30_000 }) // The first start compiles the modules.
beforeEach(() => localStorage.clear())

it('stores nothing until an assignment, which every reader sees and a restart keeps', async () => {
  const { useSettingRef } = await start()
  const url = computed(() => useSettingRef('App.URLWebService').value)
  expect([url.value, stored()]).toEqual([null, null])

  useSettingRef('App.URLWebService').value = 'http://erp'
  expect(url.value).toBe('http://erp')
  // One assignment writes the whole set, defaults included.
  expect(stored()).toMatchObject({ 'App.URLWebService': 'http://erp', 'Retornables.MostrarFirma': true })
  expect((await start()).useSettingRef('App.URLWebService').value).toBe('http://erp')
})

it('writes also when the value assigned is the one it had', async () => {
  const { useSettingRef } = await start()
  // True is already the default, so a plain watcher would not fire; the write must come from the
  // assignment itself.
  useSettingRef('App.PermitirLoginNFC').value = true
  expect(stored()['App.PermitirLoginNFC']).toBe(true)
})

it('completes the set of an older version and keeps the keys that it does not know', async () => {
  const { useSettingRef } = await start({ localSettings: { 'App.Idioma': null, 'Old.Key': 7 } })
  // The missing settings are added at the start, before any assignment.
  expect(stored()).toMatchObject({ 'App.Idioma': null, 'Old.Key': 7, 'Retornables.MostrarFirma': true })
  expect(useSettingRef('Old.Key' as never).value).toBe(7)
  // Every plain object inherits toString, so a lookup that includes inherited names would wrongly
  // accept it.
  expect(() => useSettingRef('toString' as never)).toThrow("Local setting 'toString' is not registered")
})

it('resets only the internal access at sign-out, and everything it knows for a new server', async () => {
  const kept = { 'App.URLWebService': 'http://erp', 'Old.Key': 7 }
  const { resetLocalSettings } = await start({
    localSettings: { ...kept, 'ConfiguracionesInternas.AccesoHabilitado': true },
  })
  resetLocalSettings()
  expect(stored()).toMatchObject({ ...kept, 'ConfiguracionesInternas.AccesoHabilitado': false })
  resetLocalSettings({ considerResetOnLogout: false })
  expect(stored()).toMatchObject({ 'App.URLWebService': null, 'Old.Key': 7 })
})

/**
 * Holds a null value, a null in place of a group, a cut-off JSON text and a path through a list.
 */
const oldStores = {
  appConfig: { urlApp: 'http://erp', language: null, informationBarSettings: null },
  expeditions: '{"mostrarNombreDireccion":tr',
  traceability: {
    confirmacionAntesDeVolcar: false,
    configuracionPuntoPaletizado: { PaleActivo: { Visualizar: true } },
    configuracionLecturaCajasFrmPicking: { OtrasOpciones: [{ Valor: true }] },
  },
  warehouse: { campoFormaRecuento: 1 },
}

// None of these texts holds any setting, so the old stores still count as not moved.
it.each(['', '{}', '{"App.', '[1]'])(
  'takes over the old stores, past a broken one, when it finds %j',
  async text => {
    const { migrateSettingsFromStores, useSettingRef } = await start({ ...oldStores, localSettings: text })
    // This writes a full set before the move, which must nevertheless take place.
    useSettingRef('App.Logo').value = 'assigned before the move'
    migrateSettingsFromStores()
    expect(stored()).toMatchObject({
      'App.URLWebService': 'http://erp',
      'App.Idioma': null,
      'BarraInformacion.MostrarRuta': true,
      'Volcado.ConfirmacionAntesDeVolcar': false,
      'Paletizado.PaleActivo.MostrarInformacion': true,
      'Picking.LecturaCajas.LecturaEnTraspaso': true,
      'InventarioRegularizacion.FormaRecuento': 1,
    })
  },
)

it('does not take them over a second time', async () => {
  const { migrateSettingsFromStores } = await start({
    ...oldStores,
    localSettings: { 'App.URLWebService': 'new' },
  })
  migrateSettingsFromStores()
  expect(stored()['App.URLWebService']).toBe('new')
})

it('keeps the value in memory while storage is full, and knows when it is saved again', async () => {
  const { useSettingRef } = await start()
  // Imported after the start to get the same module instance that the settings use; an import at
  // the top would have its own unsavedKeys.
  const { unsavedKeys } = await import('@tillora/common/storage/webStorage')
  // Only the next write fails; later ones reach the real storage.
  vi.spyOn(localStorage, 'setItem').mockImplementationOnce(() => {
    throw new DOMException('Full', 'QuotaExceededError')
  })
  useSettingRef('App.Logo').value = 'logo'
  expect([...unsavedKeys]).toEqual(['localSettings'])

  // Writing another setting saves the whole set, so the logo is stored too and the key is no
  // longer listed as unsaved.
  useSettingRef('App.PermitirLoginNFC').value = false
  expect([unsavedKeys.size, stored()['App.Logo']]).toEqual([0, 'logo'])
})
