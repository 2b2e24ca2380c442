/*
 * Checks which article counts as packed for an order, and when the packaging in use differs from
 * the ordered one. Each case starts from one base order and overrides a few parts, so its result
 * hangs on those parts alone.
 */
import { expect, it } from 'vitest'
import type { Articulo } from './articulo'
import { envasadoDePedido, tieneEnvasadoModificado } from './envasadoDePedido'
import type { PedidoPlanificadoParaPaletizado } from './pedido'

const articulo = (Id: number, resto?: Partial<Articulo>): Articulo => ({
  Id,
  Codigo: '',
  Nombre: '',
  ...resto,
})
/**
 * Keeps the `Id` 1 of the plain product, so that only the components tell the two apart.
 */
const compuesto = (...partes: Articulo[]) =>
  articulo(1, { Composicion: { Componentes: partes.map(Componente => ({ Componente })) } })
const pedido = {
  Producto: articulo(1),
  Envase: articulo(2),
  Pale: articulo(3),
  Marca: articulo(4),
  CantidadEnvasesPorPalet: 56,
} as PedidoPlanificadoParaPaletizado

it.each([
  ['a plain product', articulo(1), 1],
  [
    'a composed one',
    compuesto(articulo(8, { TipoArticulo: 'Envase' }), articulo(9, { TipoArticulo: 'Producto' })),
    9,
  ],
  ['one composed of no product', compuesto(articulo(8, { TipoArticulo: 'Envase' })), 1],
])('finds what is packed of %s', (_, Producto, id) => {
  expect(envasadoDePedido({ ...pedido, Producto }).Articulo.Id).toBe(id)
})

// The order of comparison decides the last two cases. With no brand it ends before the count, so
// 48 against 56 goes unnoticed, while pallet type 7 against 3 is found earlier.
it.each([
  [{}, false],
  [{ Envase: articulo(7) }, true],
  [{ EnvasesPorPale: 48 }, true],
  [{ Marca: null, EnvasesPorPale: 48 }, false],
  [{ Marca: null, Pale: articulo(7) }, true],
])('counts a packaging with %j as modified: %s', (cambio, modificado) => {
  const TipoEnvasadoElementoProduccion = { ...envasadoDePedido(pedido), ...cambio }
  expect(tieneEnvasadoModificado({ ...pedido, TipoEnvasadoElementoProduccion })).toBe(modificado)
})

// Id 1 is the composed article and 9 its product component, and both match the order; 8 is
// neither.
it.each([
  [1, false],
  [9, false],
  [8, true],
])('counts a composed article that is packed as article %i as modified: %s', (id, modificado) => {
  const Producto = compuesto(articulo(9, { TipoArticulo: 'Producto' }))
  const TipoEnvasadoElementoProduccion = { ...envasadoDePedido(pedido), Articulo: articulo(id) }
  expect(tieneEnvasadoModificado({ ...pedido, Producto, TipoEnvasadoElementoProduccion })).toBe(modificado)
})
