/*
 * Checks which items the information bar shows, in what order and on which side, and which name it
 * gives the current page. The page stack is mocked with one shared ref of open pages and a single
 * registered form, while settings and stores are real and start fresh before each test.
 */
import { ModuleProcessMappings } from '@tillora/common/moduleProcessMappings'
import { resetLocalSettings, useSettingRef } from '@tillora/settings'
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it, vi } from 'vitest'
import { ref } from 'vue'
import { useInformationBar } from './useInformationBar'

const { Commercialisation } = ModuleProcessMappings
const expeditions = { path: '/load', form: { module: Commercialisation, Name: 'Cargas' } }
const pages = ref([{ route: { path: '/' } }])
vi.mock('@/js/common/pageStack', () => ({
  ANY_PATH: '(.*)',
  // Read only when usePage is called, by which time the constants above exist, although vi.mock
  // itself is hoisted over the imports.
  usePage: () => ({ stack: { pages, routes: [expeditions] } }),
}))

beforeEach(() => {
  setActivePinia(createPinia())
  resetLocalSettings({ considerResetOnLogout: false })
})

it.each([
  ['/', ['username', 'route', 'center', 'appVersion'], 'username,route,center | appVersion'],
  ['/', ['appVersion', 'unknown', 'route'], 'appVersion | route'],
  ['/nameless', ['username', 'center', 'route'], 'username | center'],
  ['/', ['appVersion'], 'appVersion | '],
  ['/', 'route' as never, 'username,route,center | appVersion'],
])('on %s the order %j gives: %s', (path, order, groups) => {
  const { leftItems, rightItems } = useInformationBar()
  // Set after the bar was created, so the cases also prove that it follows later changes of page
  // and order.
  pages.value = [{ route: { path } }]
  useSettingRef('BarraInformacion.OrdenElementos').value = order
  // The last visible item goes right, a lone one left. Unknown keys and a nameless route drop out,
  // and an order that is no list falls back to the default.
  expect([leftItems, rightItems].map(items => items.value.map(({ key }) => key)).join(' | ')).toBe(groups)
})

it.each([
  [['/'], 'Dashboard'],
  [['/', '/load'], 'Cargas'],
  [['/', '/load', '/lines', '/line'], 'Cargas'],
  [['/', '/settings'], undefined],
  [['/', '/load', '(.*)'], undefined],
])('on top of %j the page is called %s', (paths, name) => {
  pages.value = paths.map(path => ({ route: { path } }))
  // '/lines' and '/line' have no name and take that of '/load'. '/settings' does not take the name
  // of the home page below it, and an unmatched route gets none at all.
  expect(useInformationBar().items.value.find(({ key }) => key === 'route')?.text).toBe(name)
})

it('shows only when it is switched on and one of its items is', () => {
  const { shouldShowInformationBar, informationBarRefs, visibleItems } = useInformationBar()
  expect(shouldShowInformationBar.value).toBe(false)

  useSettingRef('BarraInformacion.MostrarBarra').value = true
  for (const shown of Object.values(informationBarRefs)) shown.value = false
  expect(shouldShowInformationBar.value).toBe(false)

  informationBarRefs.center.value = true
  expect(shouldShowInformationBar.value).toBe(true)
  expect(visibleItems.value).toMatchObject([{ key: 'center' }])
})
