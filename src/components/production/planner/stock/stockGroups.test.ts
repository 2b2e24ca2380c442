/*
 * Checks the grouping of stock rows and the verdict on whether each material suffices, on five
 * rows chosen to give a tie and a row without a location.
 */
import { expect, it } from 'vitest'
import { isEnough, materialGroups, stockGroups } from './stockGroups'

const named = (Id: number) => ({ Id, Codigo: '', Nombre: `N${Id}` })
const row = (Id: number, article: number, location: number, Cantidad: number) => ({
  Id,
  Articulo: named(article),
  Ubicacion: location ? named(location) : null,
  Cantidad,
})
/**
 * Locations 2 and 5 both total 40, so the lower id goes first, after location 6 with 41. Row 4 has
 * no location and counts only for article 8.
 */
const rows = [row(1, 8, 5, 10), row(2, 9, 5, 30), row(3, 8, 2, 40), row(4, 8, 0, 99), row(5, 7, 6, 41)]

it('groups by location, largest first, and equal ones by id', () => {
  const groups = stockGroups(rows, 'Ubicacion').map(({ Id, items }) => [Id, ...items.map(item => item.Id)])
  expect(groups).toEqual([
    [6, 5],
    [2, 3],
    [5, 2, 1],
  ])
})

it.each([
  [9, [true, false, true, false]],
  [10, [false, false, true, false]],
])('judges the materials with %i still to be consumed', (pending, verdicts) => {
  // 8 stands twice, 7 is no part of it, and of 6 there is nothing.
  const components = [8, 8, 9, 6].map(Id => ({ Componente: named(Id), Cantidad: Id === 8 ? 0.7 : 0.1 }))
  const groups = materialGroups(rows, components)
  expect(groups.map(({ name, totalQuantity }) => `${name} ${totalQuantity}`)).toEqual([
    'N8 149',
    'N7 41',
    'N9 30',
    'N6 0',
  ])
  // Article 8 needs 2 × 0.7 × 100 = 140. Of its 149, 9 pending leave exactly 140, and 10 leave
  // 139.
  expect(groups.map(group => isEnough(group, components, 100, pending))).toEqual(verdicts)
})
