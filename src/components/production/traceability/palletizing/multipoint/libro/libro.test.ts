/*
 * Checks the rules by which a point's goods, order and rework change, using plain objects with no
 * store and no ERP. Small builders make the records, and most goods are compared as the short text
 * lines of `resumen`. The tests on the book first build the state, then capture a finish or a list
 * of goods, change the book, and only then settle. That order matters, because what was captured
 * decides what leaves and what stays.
 */
import type { Articulo } from '@tillora/common/traceability/articulo'
import type { PuntoPaletizado } from '@tillora/common/traceability/linea'
import type { Existencia } from '@tillora/common/traceability/pale'
import type { MercanciaIncluidaEnPale } from '@tillora/common/traceability/paletizado'
import type { PedidoPlanificadoParaPaletizado } from '@tillora/common/traceability/pedido'
import { describe, expect, it } from 'vitest'
import { desglosarExistencias } from './existencias'
import * as L from './libro'
import { cuadraConCapacidad, diferencia, esDeOtraFamilia, esMixta, incluir, totalesDe } from './mercancia'

const maestro = (Id: number) => ({ Id, Codigo: `${Id}`, Nombre: `${Id}` })
const articulo = (Id: number, familia?: number): Articulo => ({
  ...maestro(Id),
  Familia: familia ? maestro(familia) : null,
})
/**
 * Its product is 9 while the goods carry product 10, so a batch and a product can agree only by
 * family.
 */
const partida = (Id: number, familia?: number) => ({
  Id,
  Serie: 'P',
  Numero: Id,
  Articulo: articulo(9, familia),
})
const [A, B] = [maestro(1), maestro(2)] as [PuntoPaletizado, PuntoPaletizado]
const envasado = { Articulo: articulo(10, 1), Envase: articulo(20) }
/**
 * The cast leaves out all but the two fields that counting an order down reads.
 */
const pedido = (IdLineaPedidoVenta: number, CantidadPalet: number) =>
  ({ IdLineaPedidoVenta, CantidadPalet }) as PedidoPlanificadoParaPaletizado

/**
 * `resto` is spread last, so it can replace any default, the two quantities included.
 */
const cajas = (envases: number, kilos: number, resto?: Partial<MercanciaIncluidaEnPale>) => ({
  LineaDeProduccion: { Id: 6 },
  PuntoDePaletizado: A,
  Partida: partida(7),
  TipoEnvasado: envasado,
  CantidadEnvases: envases,
  CantidadKilos: kilos,
  MovimientoDeRetrabajo: false,
  ...resto,
})
const libroCon = (...mercancia: MercanciaIncluidaEnPale[]): L.Libro => ({
  mercancia,
  envasados: [],
  pedidos: [],
  sinConfirmar: [],
})
/** Each record in short: point, batch, containers and kilos, and R when it came from a reopened pallet. */
const resumen = (mercancia: MercanciaIncluidaEnPale[]) =>
  mercancia.map(
    m =>
      `${m.PuntoDePaletizado.Id}/${m.Partida.Id}: ${m.CantidadEnvases} ${m.CantidadKilos}${m.MovimientoDeRetrabajo ? ' R' : ''}`,
  )

describe('including goods', () => {
  // `resumen` shows neither product nor container, so in the last two cases the proof is that
  // there are two lines for 1/7 instead of one sum.
  it.each([
    ['the same goods add up, and keep their mark', {}, ['1/7: 3 36.9 R']],
    ['another point', { PuntoDePaletizado: B }, ['1/7: 2 24.6 R', '2/7: 1 12.3']],
    ['another batch', { Partida: partida(8) }, ['1/7: 2 24.6 R', '1/8: 1 12.3']],
    [
      'another product',
      { TipoEnvasado: { ...envasado, Articulo: articulo(11) } },
      ['1/7: 2 24.6 R', '1/7: 1 12.3'],
    ],
    [
      'another container',
      { TipoEnvasado: { ...envasado, Envase: articulo(21) } },
      ['1/7: 2 24.6 R', '1/7: 1 12.3'],
    ],
  ])('%s', (_, cambio, quedan) => {
    // The clone shares no object with the added goods, so they can only be matched by their Ids,
    // as with goods read back from storage.
    const guardada = structuredClone([cajas(2, 24.6, { MovimientoDeRetrabajo: true })])
    expect(resumen(incluir(guardada, cajas(1, 12.3, cambio)))).toEqual(quedan)
  })

  it('adds the difference between the totals, free of binary dust', () => {
    const actuales = totalesDe([cajas(1, 12.3), cajas(1, 12.3)])
    // 3.9 containers count as 3, and 3 - 2 = 1. In binary 36.9 - 24.6 gives 12.299999999999997,
    // which has to come out as 12.3.
    expect(diferencia({ envases: 3.9, kilos: 36.9 }, actuales)).toEqual({ envases: 1, kilos: 12.3 })
  })

  it.each([
    [1, 1, false],
    [1, 2, true],
    [1, undefined, true],
    [undefined, 2, false],
    [undefined, undefined, false],
  ])('a product of family %s with a batch of family %s is at odds: %s', (delProducto, deLaPartida, otra) => {
    const tipo = { ...envasado, Articulo: articulo(10, delProducto) }
    expect(esDeOtraFamilia(partida(7, deLaPartida), tipo)).toBe(otra)
  })
})

describe('finishing', () => {
  it.each([
    [[1, 1], false],
    [[1, 2], true],
    [[1, undefined], true],
    [[undefined, undefined], false],
  ])('families %j make a mixed pallet: %s', (familias, mixto) => {
    const mercancia = familias.map(f =>
      cajas(1, 1, { TipoEnvasado: { ...envasado, Articulo: articulo(10, f) } }),
    )
    expect(esMixta(mercancia)).toBe(mixto)
  })

  it('sends the point as it is now', () => {
    // Same Id but another location: the goods entered under `A` are still found, and they leave
    // carrying the new point.
    const movido = { ...A, UbicacionPalesProducidos: maestro(5) } as PuntoPaletizado
    const libro = libroCon(cajas(1, 10), cajas(2, 20, { PuntoDePaletizado: B }))
    expect(L.finDe(L.puestoDe(libro, movido)).Mercancia).toEqual([
      cajas(1, 10, { PuntoDePaletizado: movido }),
    ])
  })

  it('takes off what was sent, and nothing that came later or stands elsewhere', () => {
    const libro = libroCon(
      cajas(10, 123),
      cajas(4, 40, { Partida: partida(8) }),
      cajas(5, 50, { PuntoDePaletizado: B }),
    )
    // Captured before the later goods arrive. Batch 7 then grows to 11 containers and 135.3 kg,
    // and taking off the 10 and 123 that were sent leaves 1 and 12.3.
    const fin = L.finDe(L.puestoDe(libro, A))
    L.anotarFin(libro, fin)
    libro.mercancia = [cajas(1, 12.3), cajas(2, 20, { Partida: partida(9) })].reduce(incluir, libro.mercancia)
    L.darPorHecho(libro, fin)
    expect(resumen(libro.mercancia)).toEqual(['1/7: 1 12.3', '2/7: 5 50', '1/9: 2 20'])
    expect(libro.sinConfirmar).toEqual([])
  })

  it.each([
    ['counts the order down', pedido(611, 3), pedido(611, 3), 2],
    ['the last pallet ends the order', pedido(611, 1), pedido(611, 1), undefined],
    ['an order that was set meanwhile keeps its count', pedido(611, 3), pedido(621, 2), 2],
    ['so does one at a point that had none', null, pedido(621, 2), 2],
  ])('%s', (_, alEnviar, alResponder, quedan) => {
    const libro = libroCon(cajas(1, 10))
    L.asignarPedido(libro, A, alEnviar)
    const fin = L.finDe(L.puestoDe(libro, A))
    L.asignarPedido(libro, A, alResponder)
    L.darPorHecho(libro, fin)
    expect(L.puestoDe(libro, A).pedido?.CantidadPalet).toBe(quedan)
  })

  it('goods that are removed by hand are no longer in doubt', () => {
    const [una, otra] = [cajas(1, 10), cajas(2, 20, { Partida: partida(8) })]
    const libro = libroCon(una, otra)
    // The finish holds copies of the goods, so the removal below has to find them there by key and
    // not by reference.
    L.anotarFin(libro, L.finDe(L.puestoDe(libro, A)))
    L.quitarMercancia(libro, [una])
    expect(L.puestoDe(libro, A)).toMatchObject({ mercancia: [otra], sinConfirmar: { Mercancia: [otra] } })
    L.quitarMercancia(libro, [otra])
    // With its last goods gone the unconfirmed finish disappears too, rather than staying behind
    // empty.
    expect(libro).toEqual(libroCon())
  })
})

describe('rework', () => {
  // An `idPartida` of 0 gives a line without a batch, as for the pallet itself.
  const linea = (
    TipoArticulo: 'Producto' | 'Envase' | 'Palet',
    idPartida: number,
    Cantidad: number,
  ): Existencia => ({
    Id: 0,
    Articulo: { ...articulo(10), TipoArticulo },
    Partida: idPartida ? partida(idPartida) : null,
    Cantidad,
  })
  // The 39.2 containers are rounded up to 40, since a started one counts whole.
  const [producto, envase] = [linea('Producto', 7, 500), linea('Envase', 7, 39.2)]

  // The batch of origin is only what gets recorded: the container is still looked up by the
  // product's own batch, 7.
  it.each([
    ['a started container counts', [envase, linea('Palet', 0, 1), producto], ['1/7: 40 500 R'], false],
    [
      'the batch of origin goes first',
      [{ ...producto, PartidaOrigen: partida(3) }, envase],
      ['1/3: 40 500 R'],
      false,
    ],
    [
      'a later product without container is left out',
      [producto, linea('Producto', 8, 9), envase],
      ['1/7: 40 500 R'],
      true,
    ],
    [
      'a first product without container gives nothing',
      [linea('Producto', 8, 9), producto, envase],
      undefined,
      undefined,
    ],
    ['nor does a pallet without product', [envase], undefined, undefined],
  ])('%s', (_, existencias, mercancia, incompleto) => {
    const desglose = desglosarExistencias(existencias)
    // The breakdown knows no point or line, so `cajas` supplies them and its zeros are overwritten
    // by the real quantities.
    expect(desglose && resumen(desglose.mercancia.map(m => cajas(0, 0, m)))).toEqual(mercancia)
    expect(desglose?.incompleto).toBe(incompleto)
  })

  // 3 times 12.3 is 36.900000000000006 and must still match 36.9, while 124.999 against 125 is a
  // real difference that rounding may not hide.
  it.each([
    [3, 36.9, 12.3, true],
    [10, 124.999, 12.5, false],
  ])('%d containers and %d kg match a capacity of %d: %s', (envases, kilos, capacidad, cuadra) => {
    expect(cuadraConCapacidad({ envases, kilos }, capacidad)).toBe(cuadra)
  })

  it('outlives a change of packaging, and leaves behind what was added while it was sent', () => {
    const libro = libroCon(cajas(40, 500, { MovimientoDeRetrabajo: true }))
    const asignado = {
      PuntoPaletizado: A,
      TipoEnvasadoElementoProduccion: envasado,
      CapacidadProductoPorEnvase: 12.5,
    }
    L.asignarEnvasado(libro, asignado, { Id: 77, NumeroSerie: '38412' })
    // With no third argument the default reads the rework already at the point, so pallet 77
    // stays.
    L.asignarEnvasado(libro, { ...asignado, CapacidadProductoPorEnvase: 10 })
    expect(L.estaEnRetrabajo(libro, 77)).toBe(true)

    // This keeps the list as it was sent. It works because `incluir` returns a new list and leaves
    // this one as it is.
    const enviada = libro.mercancia
    libro.mercancia = incluir(enviada, cajas(2, 20))
    L.terminarRetrabajo(libro, A, enviada)
    // The merged record held 42 containers and the rework mark. Once the 40 have left, the mark
    // must go too.
    expect(resumen(libro.mercancia)).toEqual(['1/7: 2 20'])
    expect(L.puestoDe(libro, A)).toMatchObject({ paleEnRetrabajo: null, capacidad: 10 })
  })
})
