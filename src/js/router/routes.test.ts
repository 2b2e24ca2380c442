import { expect, it } from 'vitest'
import { routes } from './routes'
import { shellRoutes } from './shell'

it('has each path once, whatever its letter case or final slash', () => {
  const paths = routes.map(({ path }) => path.toLowerCase().replace(/\/$/, ''))
  expect(paths).toEqual([...new Set(paths)])
})

it('gives every page of an area its entry in the catalogue of forms', () => {
  const pages = routes.filter(route => !route.props?.form) // A popup form is no process.
  expect(pages.filter(route => !route.form && !shellRoutes.includes(route))).toEqual([])
})
