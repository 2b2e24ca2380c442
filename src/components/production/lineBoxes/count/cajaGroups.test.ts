/*
 * Checks how boxes are grouped for display and how ticked rows lead back to the boxes behind them.
 * Small builders make boxes that differ only in what a test is about, and the expected values are
 * counts and orders. The selection tests take their rows from the pending groups, so they cover
 * both steps together.
 */
import type { CajaDeLinea } from '@tillora/common/production/cajasDeLinea'
import type { Articulo } from '@tillora/common/traceability/articulo'
import { expect, test } from 'vitest'
import { cajasToAssign, groupAsignadas, groupPendientes, selectedCajas, sumCantidades } from './cajaGroups'

/**
 * The leading 1 keeps zeros significant: in base 36, "120" gives 1368 and "1020" gives 46728,
 * while 20 and 020 alone would share an `Id`.
 */
const articulo = (Codigo: string) =>
  ({ Id: Number.parseInt(`1${Codigo}`, 36), Codigo, Nombre: Codigo }) as Articulo
const caja = (
  producto: string,
  envase: string,
  trabajadores: number[],
  rest?: Partial<CajaDeLinea>,
): CajaDeLinea => ({
  Id: 1,
  CodigoBarras: '',
  IdUnicoCodigoBarras: '',
  Producto: articulo(producto),
  Envase: articulo(envase),
  Trabajadores: trabajadores.map(Id => ({ Id })),
  Cantidad: 1,
  UsuarioCreacion: { Id: 1 },
  ...rest,
})

test('pending boxes stand by container, product and worker, and stay as they were loaded', () => {
  const cajas = [
    ...['20', '020', '7', 'A1', '7', '7'].map(producto => caja(producto, 'C', [1])),
    caja('7', 'C', [2]),
    caja('7', 'C', []),
    caja('7', 'B', [1]),
  ]
  // Copied before the grouping, since a change made to the boxes in place would otherwise show on
  // both sides of the last check.
  const loaded = structuredClone(cajas)
  const shown = groupPendientes(cajas).map(({ NombreAgrupacion, Productos }) => [
    NombreAgrupacion,
    ...Productos.map(({ NombreLista, items }) => `${NombreLista}: ${items.map(fila => fila.Cantidad)}`),
  ])
  expect(shown).toEqual([
    ['C', '7: 3,1', '20: 1', '020: 1', 'A1: 1'],
    ['B', '7: 1'],
  ])
  expect(cajas).toEqual(loaded)
})

test("the newest pallet's container comes first; a box without workers counts only if it opens its pallet", () => {
  const on = (Id: number, envase: string, trabajadores: number[]) =>
    caja('7', envase, trabajadores, { NumeroSerie: { Id, NumeroSerie: `${Id}`, CantidadEnvasesPrevista: 2 } })
  const pales = groupAsignadas([
    on(5, 'B', []),
    on(5, 'B', [1]),
    on(9, 'C', [1]),
    on(9, 'C', []),
    on(3, 'C', [1]),
  ])
  // Pallet 9 is the newest, so container C leads with 3 and 9, then B with 5. Pallet 5 opens with
  // the workerless box and counts 2; on 9 it comes second, leaving 1.
  expect(pales.map(pale => [pale.Id, sumCantidades(pale)])).toEqual([
    [3, 1],
    [9, 1],
    [5, 2],
  ])
})

test("a tick selects everybody's boxes in one container; assigning takes the user's own in all", () => {
  const cajas = [
    caja('7', 'C', [1]),
    caja('7', 'C', [1], { UsuarioCreacion: { Id: 2 } }),
    caja('7', 'B', [1]),
    caja('7', 'C', [2]),
    caja('8', 'C', [1]),
  ]
  const selected = selectedCajas(cajas, [
    { ...groupPendientes(cajas)[0]!.Productos[0]!.items[0]!, checked: true },
  ])
  expect(selected).toEqual([cajas[0], cajas[1]])
  // The other user's box drops out, and the user's own in container B joins.
  expect(cajasToAssign(cajas, selected, 1)).toEqual([cajas[0], cajas[2]])
})

test('boxes that several have filled together stand apart, and all can be ticked', () => {
  const cajas = [[1, 2], [2], [2, 1], [1], [2]].map(trabajadores => caja('7', 'C', trabajadores))
  const filas = groupPendientes(cajas)[0]!.Productos[0]!.items
  // The order of workers makes no difference: [1, 2] and [2, 1] share a row of 2.
  expect(filas.map(({ Cantidad }) => Cantidad)).toEqual([2, 2, 1])
  expect(filas.map(fila => selectedCajas(cajas, [{ ...fila, checked: true }]).length)).toEqual([2, 2, 1])
})
