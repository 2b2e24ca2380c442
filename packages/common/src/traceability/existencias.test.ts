/*
 * Checks that quantities add up by article type across the spellings of that type.
 */
import { expect, it } from 'vitest'
import { cantidadOf } from './existencias'
import type { Existencia } from './pale'

it('sums the stock lines of a type, however the ERP writes it', () => {
  const tipos = ['Envase', 1, '1', 'Producto', '2', 0, undefined]
  // Powers of ten reveal which lines were summed: the first three give 1 + 10 + 100 = 111.
  const Existencias = tipos.map((TipoArticulo, n) => ({ Articulo: { TipoArticulo }, Cantidad: 10 ** n }))
  const pale = { Existencias: Existencias as Existencia[] }

  expect(cantidadOf(pale, 'Envase')).toBe(111)
  expect(cantidadOf(pale, 'Producto')).toBe(11_000)
  expect(cantidadOf({ Existencias: null }, 'Envase')).toBe(0)
})
