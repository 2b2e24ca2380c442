/*
 * Checks how stock lines are grouped into picking entries, and how much can then be taken from an
 * entry. Each list is built through `entriesOf`, which wraps short tuples in a list document and
 * returns the built `Lineas`, so the cases on overstock, maximum and portions run on real entries
 * and not on handmade ones. The search by article name is checked on its own.
 */
import type { ExistenciaDeLista } from '@tillora/common/warehouse/acumulado'
import { expect, it } from 'vitest'
import { existencia, ubicacion } from '../testStock'
import { BuildPickingList, elementosOf, isNamed, maximumOf } from './pickingList'

type Linea = [asked: number, picked: number | undefined, stock: ExistenciaDeLista[], articulo?: null]
/**
 * The default article applies only to undefined, so a tuple that ends in null makes a line without
 * an article. The index of a tuple becomes the line's `Id`.
 */
const entriesOf = (...lineas: Linea[]) =>
  BuildPickingList({
    Id: 1,
    Serie: 'L',
    Numero: 1,
    Fecha: '',
    TipoDocumentoOrigen: 0,
    DocumentoOrigen: null,
    UbicacionParaPreparacion: null,
    Lineas: lineas.map(([Cantidad, picked, stock, Articulo = existencia(0, 0).Articulo], Id) => ({
      Id,
      Articulo,
      Cantidad,
      CantidadPosicionadaAlmacenDestino: picked,
      AcumuladoExistencias: stock,
    })),
  }).Lineas

it('counts stock once for two lines of an article, and stands for the line with something left', () => {
  const stock = [existencia(1, 2), existencia(2, 5), existencia(3, 4, { Ubicacion: ubicacion(2) })]
  // The first line has 4 of 4 picked, so the second, with 3 left, stands for the entry. Its stock
  // at location 1 counts once, 2 + 5 = 7, and not 14 for both lines.
  expect(entriesOf([4, 4, stock], [3, 0, stock])).toMatchObject([
    {
      CantidadDisponibleUbicacion: 7,
      AcumuladoExistencias: [{ Id: 1 }, { Id: 2 }],
      MercanciaListaDeUbicacionesParaRecoleccion: { Id: 1, AcumuladoExistencias: [] },
    },
    { CantidadDisponibleUbicacion: 4, Ubicacion: { Id: 2 } },
  ])
})

it('counts each stock line that has no id, and none without stock', () => {
  const stock = () => [400, 1973, 0].map(cantidad => ({ ...existencia(0, cantidad), Id: undefined }))
  const empty = [existencia(9, 0, { Ubicacion: ubicacion(2) })]
  const twoLines = entriesOf([3000, 0, [...stock(), ...empty]], [1, 0, stock()])
  // 400 + 1973 = 2373 although neither stock line has an id to tell it apart. The empty stock at
  // location 2 makes no entry, so one entry is left.
  expect(twoLines).toMatchObject([{ CantidadDisponibleUbicacion: 2373 }])
})

it('lists the other lines when one has no article', () => {
  const stock = [existencia(1, 2)]
  expect(entriesOf([4, 0, stock, null], [3, 0, stock])).toMatchObject([
    { MercanciaListaDeUbicacionesParaRecoleccion: { Id: 1 } },
  ])
})

it.each([
  [{ UbicacionDefectoArticulo: ubicacion(2) }, true],
  [{ UbicacionDefectoArticulo: ubicacion(1) }, false],
  [{}, false],
  [{ UbicacionDefectoArticulo: ubicacion(2), Almacen: { Id: 2, Nombre: '', AlmacenMovil: true } }, false],
])('stock with %j is overstock: %s', (rest, expected) => {
  expect(entriesOf([1, 0, [existencia(1, 1, rest)]])[0]?.UbicadoEnUbicacionPorDefecto).toBe(expected)
})

it.each([
  [10, 4, 3, 3],
  [10, 4, 8, 6],
  [10, 12, 8, 0],
  [10, undefined, 20, 10],
  [10.1, 10, 8, 0.1],
])('asked %d, picked %d, with %d here, at most %d can be picked', (asked, picked, here, maximum) => {
  expect(maximumOf(entriesOf([asked, picked, [existencia(1, here)]])[0]!)).toBe(maximum)
})

// The stock of -1 does enter the entry, since only zero is dropped when the list is built, so
// drawing must pass over it.
it('draws on the stock lines in order, past those without stock, or takes the chosen line whole', () => {
  const stock = [2, 0, -1, 5, 4].map((cantidad, id) => existencia(id, cantidad))
  const taken = (portion: Parameters<typeof elementosOf>[1]) =>
    elementosOf(entriesOf([20, 0, stock])[0]!, portion, ubicacion(9)).map(({ Existencia, Cantidad }) => [
      Existencia.Id,
      Cantidad,
    ])
  expect(taken({ cantidad: 6 })).toEqual([
    [0, 2],
    [3, 4],
  ])
  // The chosen line gives its whole 4 although the portion says 1.
  expect(taken({ cantidad: 1, existencia: stock[4] })).toEqual([[4, 4]])
})

it('finds an article by its name, typed without accents', () => {
  const articulo = { ...existencia(0, 0).Articulo, Nombre: 'Termógrafo de transporte' }
  expect(['termografo', '', 'sensor'].map(text => isNamed(articulo, text))).toEqual([true, true, false])
  expect(isNamed(null, ''), 'a row without an article shows').toBe(true)
})
