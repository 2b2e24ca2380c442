/*
 * Runs the bar's paging against a fresh store and reset settings, and compares the keys of the
 * shown items, top ones before bottom ones, as one string. Each test starts with five processes
 * allowed, which fill one page of four and leave one item for a second.
 */
import { resetLocalSettings, useSettingRef } from '@tillora/settings'
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it } from 'vitest'
import { useAppConfigStore } from '@/js/stores/appConfig'
import { useSideNavbarPages } from './useSideNavbarPages'

const FIRST_FOUR = 'palletizing multiplePalletizing manageProductionLines productionOrdersStatus'

/**
 * Replaces the user's whole menu, so a call without ids leaves no process at all.
 */
const allow = (...ids: number[]) =>
  (useAppConfigStore().userAccesivility = [
    { Id: 7529, Nombre: '', Procesos: ids.map(Id => ({ Id, Nombre: '', Formulario: '' })) },
  ])

function bar() {
  const { topItems, bottomItems, turnPage } = useSideNavbarPages(() => true)
  return { turnPage, shown: () => [...topItems.value, ...bottomItems.value].map(({ key }) => key).join(' ') }
}

beforeEach(() => {
  setActivePinia(createPinia())
  resetLocalSettings({ considerResetOnLogout: false })
  allow(7633, 6626, 6625, 6627, 9671)
})

// In the row with its own order, `back` is passed over at the top because it is not configurable,
// and the items that the order lacks are not shown.
it.each<[string, () => unknown, string]>([
  ['no process', () => allow(), 'more back'],
  ['four processes', () => allow(7633, 6626, 6625, 6627), `${FIRST_FOUR} more back`],
  [
    'one item hidden',
    () => (useSettingRef('BarraNavegacionLateral.MostrarGestionarSalidasProduccion').value = false),
    `${FIRST_FOUR} more back`,
  ],
  [
    'an order of its own',
    () =>
      (useSettingRef('BarraNavegacionLateral.OrdenElementos').value = [
        'manageProductionOutputs',
        'back',
        'palletizing',
      ]),
    'manageProductionOutputs palletizing more back',
  ],
  [
    'null in place of an order',
    () => (useSettingRef('BarraNavegacionLateral.OrdenElementos').value = null as never),
    `${FIRST_FOUR} next more back`,
  ],
  [
    'the bar switched off',
    () => (useSettingRef('BarraNavegacionLateral.MostrarBarra').value = false),
    'back',
  ],
])('with %s', (_, change, keys) => {
  const { shown } = bar()
  expect(shown()).toBe(`${FIRST_FOUR} next more back`)
  // Comes after the first reading, so the second one also proves that the lists follow the store
  // and the settings.
  change()
  expect(shown()).toBe(keys)
})

it('turns its pages in a circle, and leaves one that has gone', () => {
  const { shown, turnPage } = bar()
  turnPage()
  expect(shown()).toBe('manageProductionOutputs next more back')
  turnPage()
  expect(shown()).toBe(`${FIRST_FOUR} next more back`)
  turnPage()
  // The bar stands on its second page here. With one item left there is a single page, and the bar
  // must fall back to it.
  allow(7633)
  expect(shown()).toBe('palletizing more back')
})
