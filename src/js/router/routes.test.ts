// eslint-disable-next-line tillora/imports -- The demo menu and the catalogue must agree.
import { createProcesos } from '@tillora/demo-erp/data'
import { expect, it } from 'vitest'
import { items } from '@/components/shell/sideNavbar/useSideNavbar'
import { routes } from './routes'

// '/settings/' becomes '/settings', so '/QueryOrders' and '/queryorders/' would count as one path.
// A duplicate makes the set shorter than the list, and the comparison fails.
it('has each path once, whatever its letter case or final slash', () => {
  const paths = routes.map(({ path }) => path.toLowerCase().replace(/\/$/, ''))
  expect(paths).toEqual([...new Set(paths)])
})

// Items without a route add nothing to the expected list. Paths are compared exactly here, letter
// case included.
it('has the pages that the quick-access bar leads to', () => {
  const paths = routes.map(({ path }) => path)
  expect(paths).toEqual(expect.arrayContaining(items.flatMap(({ route }) => route ?? [])))
})

// Sets ignore order and repeats, but a path missing on either side fails.
it('has in its catalogue of forms exactly the pages that the demo menu offers', () => {
  const inCatalogue = routes.filter(({ form }) => form).map(({ path }) => path)
  const inMenu = createProcesos().map(({ Formulario }) => Formulario)
  expect(new Set(inCatalogue)).toEqual(new Set(inMenu))
})
