/*
 * Tests the ledger of a multipoint page as plain data, without ERP or components. Small builders
 * make the goods, points and orders, and `summary` shortens the records so that the expected
 * results can be read in a table. The cases follow the goods through their life: they are
 * included, sent with a finish and settled once the pallet is made, or they come back from a made
 * pallet as rework. Many of them change the ledger between sending and settling, as a user may do
 * while the ERP works.
 */
import type { Articulo } from '@tillora/common/traceability/articulo'
import type { PuntoPaletizado } from '@tillora/common/traceability/linea'
import type { Ubicacion } from '@tillora/common/traceability/ubicacion'
import type { Existencia } from '@tillora/common/traceability/pale'
import type { MercanciaIncluidaEnPale } from '@tillora/common/traceability/paletizado'
import type { PedidoPlanificadoParaPaletizado } from '@tillora/common/traceability/pedido'
import { describe, expect, it } from 'vitest'
import { breakDownExistencias } from './existencias'
import * as L from './ledger'
import { matchesCapacidad, difference, isOfOtherFamilia, isMixed, include, totalsOf } from './mercancia'

const master = (Id: number) => ({ Id, Codigo: `${Id}`, Nombre: `${Id}` })
const articulo = (Id: number, familia?: number): Articulo => ({
  ...master(Id),
  Familia: familia ? master(familia) : null,
})
/**
 * The family belongs to the batch's own article 9, so it can differ from that of the product
 * packed, which is article 10.
 */
const partida = (Id: number, familia?: number) => ({
  Id,
  Serie: 'P',
  Numero: Id,
  Articulo: articulo(9, familia),
})
const [A, B] = [master(1), master(2)] as [PuntoPaletizado, PuntoPaletizado]
const envasado = { Articulo: articulo(10, 1), Envase: articulo(20) }
const pedido = (IdLineaPedidoVenta: number, CantidadPalet: number) =>
  ({ IdLineaPedidoVenta, CantidadPalet }) as PedidoPlanificadoParaPaletizado

/**
 * Unless `rest` says otherwise, goods are at point A, of batch 7 and not from rework, so a case
 * names just what matters to it.
 */
const cajas = (envases: number, kilos: number, rest?: Partial<MercanciaIncluidaEnPale>) => ({
  LineaDeProduccion: { Id: 6 },
  PuntoDePaletizado: A,
  Partida: partida(7),
  TipoEnvasado: envasado,
  CantidadEnvases: envases,
  CantidadKilos: kilos,
  MovimientoDeRetrabajo: false,
  ...rest,
})
const ledgerWith = (...mercancia: MercanciaIncluidaEnPale[]): L.Ledger => ({
  mercancia,
  envasados: [],
  pedidos: [],
  ubicaciones: [],
})
/** Each record in short: point, batch, containers and kilos, and R when it came from a reopened pallet. */
const summary = (mercancia: MercanciaIncluidaEnPale[]) =>
  mercancia.map(
    m =>
      `${m.PuntoDePaletizado.Id}/${m.Partida.Id}: ${m.CantidadEnvases} ${m.CantidadKilos}${m.MovimientoDeRetrabajo ? ' R' : ''}`,
  )

describe('including goods', () => {
  // The saved goods are 2 containers with 24.6 kg from rework, to which 1 with 12.3 is added. They
  // merge if point, batch, product and container agree; any one that differs makes a second
  // record, without the mark.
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
  ])('%s', (_, change, remaining) => {
    // Cloned, so that the saved goods share no objects with the added ones and must be matched by
    // their contents.
    const saved = structuredClone([cajas(2, 24.6, { MovimientoDeRetrabajo: true })])
    expect(summary(include(saved, cajas(1, 12.3, change)))).toEqual(remaining)
  })

  it('adds the difference between the totals, free of binary dust', () => {
    const current = totalsOf([cajas(1, 12.3), cajas(1, 12.3)])
    // Containers count whole: 3.9 less 2 gives 1, not 1.9. In binary 36.9 less 24.6 is
    // 12.299999999999997, which must come out as 12.3.
    expect(difference({ envases: 3.9, kilos: 36.9 }, current)).toEqual({ envases: 1, kilos: 12.3 })
  })

  // A product without family is never at odds, whereas one with a family is so even with a batch
  // that has none.
  it.each([
    [1, 1, false],
    [1, 2, true],
    [1, undefined, true],
    [undefined, 2, false],
    [undefined, undefined, false],
  ])('a product of family %s with a batch of family %s is at odds: %s', (ofProducto, ofPartida, other) => {
    const tipo = { ...envasado, Articulo: articulo(10, ofProducto) }
    expect(isOfOtherFamilia(partida(7, ofPartida), tipo)).toBe(other)
  })
})

describe('finishing', () => {
  // Unlike the check against a batch, a missing family beside a known one makes the pallet mixed;
  // two missing ones do not.
  it.each([
    [[1, 1], false],
    [[1, 2], true],
    [[1, undefined], true],
    [[undefined, undefined], false],
  ])('families %j make a mixed pallet: %s', (familias, mixed) => {
    const mercancia = familias.map(f =>
      cajas(1, 1, { TipoEnvasado: { ...envasado, Articulo: articulo(10, f) } }),
    )
    expect(isMixed(mercancia)).toBe(mixed)
  })

  it('sends the point as it is now', () => {
    // The goods still hold the point as it was when they were entered. The finish must carry the
    // one passed to `stationOf`, with its new place, and leave out what stands at B.
    const moved = { ...A, UbicacionPalesProducidos: master(5) } as PuntoPaletizado
    const ledger = ledgerWith(cajas(1, 10), cajas(2, 20, { PuntoDePaletizado: B }))
    expect(L.finishOf(L.stationOf(ledger, moved)).mercancia).toEqual([
      cajas(1, 10, { PuntoDePaletizado: moved }),
    ])
  })

  it('follows the default place once that was chosen again, whatever the ERP still says', () => {
    // The place in use stays at 5 throughout, as if the ERP had not taken the choice over; just
    // the default changes, from 6 to 8.
    const withDefault = (UbicacionDefectoPalesProducidos: object) =>
      ({ ...A, UbicacionPalesProducidos: master(5), UbicacionDefectoPalesProducidos }) as PuntoPaletizado
    function placed(chosen: Ubicacion) {
      const ledger = ledgerWith()
      L.assignUbicacion(ledger, withDefault(master(6)), chosen)
      return L.stationOf(ledger, withDefault(master(8))).punto.UbicacionPalesProducidos
    }
    // Choosing 6, the default at that time, means following the default, hence 8 later. Choosing 7
    // is a choice of its own and stays.
    expect(placed(master(6) as Ubicacion)).toEqual(master(8))
    expect(placed(master(7) as Ubicacion)).toEqual(master(7))
  })

  it('takes off what was sent, and nothing that came later or stands elsewhere', () => {
    const ledger = ledgerWith(
      cajas(10, 123),
      cajas(4, 40, { Partida: partida(8) }),
      cajas(5, 50, { PuntoDePaletizado: B }),
    )
    // Taken before the next goods are added, so it holds 10 containers of batch 7 and 4 of batch
    // 8.
    const finish = L.finishOf(L.stationOf(ledger, A))
    ledger.mercancia = [cajas(1, 12.3), cajas(2, 20, { Partida: partida(9) })].reduce(
      include,
      ledger.mercancia,
    )
    // Batch 7 has grown to 11 containers and 135.3 kg; less the 10 and 123 sent, 1 and 12.3
    // remain. Batch 8 goes entirely, while batch 9 and point B were not in the finish.
    L.settleAsMade(ledger, finish)
    expect(summary(ledger.mercancia)).toEqual(['1/7: 1 12.3', '2/7: 5 50', '1/9: 2 20'])
  })

  it('leaves alone the same goods that were entered anew', () => {
    const ledger = ledgerWith(...include([], cajas(10, 123)))
    const finish = L.finishOf(L.stationOf(ledger, A))
    // Same point, batch and amounts as those sent, but a new entry. Settling by these alone would
    // wipe out goods that are not on the pallet.
    ledger.mercancia = include([], cajas(10, 123))
    L.settleAsMade(ledger, finish)
    expect(summary(ledger.mercancia)).toEqual(['1/7: 10 123'])
  })

  it.each([
    ['counts the order down', pedido(611, 3), pedido(611, 3), 2],
    ['the last pallet ends the order', pedido(611, 1), pedido(611, 1), undefined],
    ['an order that was set meanwhile keeps its count', pedido(611, 3), pedido(621, 2), 2],
    ['so does one at a point that had none', null, pedido(621, 2), 2],
  ])('%s', (_, onSend, onAnswer, remaining) => {
    const ledger = ledgerWith(cajas(1, 10))
    L.assignPedido(ledger, A, onSend)
    const finish = L.finishOf(L.stationOf(ledger, A))
    L.assignPedido(ledger, A, onAnswer)
    L.settleAsMade(ledger, finish)
    expect(L.stationOf(ledger, A).pedido?.CantidadPalet).toBe(remaining)
  })

  // `told` lists what the ERP says after each pallet, undefined standing for no word from it, and
  // `remaining` what the ledger then shows. In the last row the first 3 looks like a count not yet
  // lowered, so 2 stays; the next 2 is above the ledger's 1 and below the earlier 3, and is taken
  // over.
  it.each([
    ['counts down as well', [2, 1, 0], [2, 1, undefined]],
    ['goes on telling what was planned', [3, 3, 3], [2, 1, undefined]],
    ['gives no reply, or lists it no more', [undefined, undefined, undefined], [2, 1, undefined]],
    ['has ended the order', [0], [undefined]],
    ['has had it raised by two', [4, 3], [4, 3]],
    ['has had it raised by one, which shows at the end', [3, 2, 1, 0], [2, 2, 1, undefined]],
  ])('an order of three pallets, when the ERP %s', (_, told, remaining) => {
    const ledger = ledgerWith()
    const pedidoNow = () => L.stationOf(ledger, A).pedido
    L.assignPedido(ledger, A, pedido(611, 3))
    const counts = told.map(palesEnERP => {
      // Read before settling, which lowers the count or removes the order; the recount needs the
      // order as it was when the pallet was made.
      const made = pedidoNow()!
      L.settleAsMade(ledger, L.finishOf(L.stationOf(ledger, A)))
      if (palesEnERP !== undefined) L.recountPedido(ledger, A, made, palesEnERP)
      return pedidoNow()?.CantidadPalet
    })
    expect(counts).toEqual(remaining)
  })
})

describe('rework', () => {
  // A batch of 0 makes a line without batch, as for the pallet itself.
  const linea = (
    TipoArticulo: 'Producto' | 'Envase' | 'Palet',
    idPartida: number,
    Cantidad: number,
    idArticulo = 10,
  ): Existencia => ({
    Id: 0,
    Articulo: { ...articulo(idArticulo), TipoArticulo },
    Partida: idPartida ? partida(idPartida) : null,
    Cantidad,
  })
  // 39.2 containers are 39 full ones and a started one, so 40 are expected.
  const [producto, envase] = [linea('Producto', 7, 500), linea('Envase', 7, 39.2)]

  // Sharing goes by running totals, so that rounding loses no container: of 40 for 500, 60 and 65
  // kg, the totals 32, 35.84 and 40 round to 32, 36 and 40, which gives 32, 4 and 4. With one
  // product in 40 and 10 containers, its 500 kg split into 400 and 100 instead.
  it.each([
    ['a started container counts', [envase, linea('Palet', 0, 1), producto], ['1/7: 40 500 R']],
    [
      'the batch of origin goes first',
      [{ ...producto, PartidaOrigen: partida(3) }, envase],
      ['1/3: 40 500 R'],
    ],
    [
      'a product without container keeps all as it is',
      [producto, linea('Producto', 8, 9), envase],
      undefined,
    ],
    ['so does a pallet without product', [envase], undefined],
    [
      'two products of one batch keep their own containers',
      [producto, linea('Producto', 7, 60), envase, linea('Envase', 7, 5)],
      ['1/7: 40 500 R', '1/7: 5 60 R'],
    ],
    [
      'products of one batch share its containers by their kilos, and none counts twice',
      [producto, linea('Producto', 7, 60), linea('Producto', 7, 65), envase],
      ['1/7: 32 500 R', '1/7: 4 60 R', '1/7: 4 65 R'],
    ],
    [
      'a product in two kinds of containers loses none of them',
      [producto, linea('Envase', 7, 40), linea('Envase', 7, 10, 21)],
      ['1/7: 40 400 R', '1/7: 10 100 R'],
    ],
    [
      'emptied lines are not there',
      [linea('Producto', 7, 0), producto, linea('Producto', 8, 0), linea('Envase', 7, 0), envase],
      ['1/7: 40 500 R'],
    ],
  ])('%s', (_, existencias, mercancia) => {
    const breakdown = breakDownExistencias(existencias)
    // The breakdown knows no point or line, so `cajas` supplies them, and its zeros give way to
    // the amounts in `m`. An undefined breakdown is compared as it is.
    expect(breakdown && summary(breakdown.mercancia.map(m => cajas(0, 0, m)))).toEqual(mercancia)
  })

  // Ten containers of 12.5 kg make 125 kg, so 124.999 has to fail: one gram is already a
  // difference, not a rounding error.
  it.each([
    [3, 36.9, 12.3, true],
    [10, 124.999, 12.5, false],
  ])('%d containers and %d kg match a capacity of %d: %s', (envases, kilos, capacidad, matches) => {
    expect(matchesCapacidad({ envases, kilos }, capacidad)).toBe(matches)
  })

  it('outlives a change of packaging, and leaves behind what was added while it was sent', () => {
    const ledger = ledgerWith(cajas(40, 500, { MovimientoDeRetrabajo: true }))
    const assignment = {
      PuntoPaletizado: A,
      TipoEnvasadoElementoProduccion: envasado,
      CapacidadProductoPorEnvase: 12.5,
    }
    L.assignEnvasado(ledger, assignment, { Id: 77, NumeroSerie: '38412' })
    // Assigned without a pallet this time, which must not end the rework of pallet 77; the
    // capacity does become 10.
    L.assignEnvasado(ledger, { ...assignment, CapacidadProductoPorEnvase: 10 })
    expect(L.isInRetrabajo(ledger, 77)).toBe(true)

    // Keeps the goods as sent. `include` has to leave this array as it was, or the 2 containers
    // added next would count as sent too.
    const sent = ledger.mercancia
    ledger.mercancia = include(sent, cajas(2, 20))
    L.endRetrabajo(ledger, A, sent)
    // Of 42 containers and 520 kg, the 40 and 500 sent go. The rest no longer bears the R, since
    // the rework is over.
    expect(summary(ledger.mercancia)).toEqual(['1/7: 2 20'])
    expect(L.stationOf(ledger, A)).toMatchObject({ paleEnRetrabajo: null, capacidad: 10 })
  })
})
