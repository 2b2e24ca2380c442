/*
 * Follows pallets from the ERP's data to the movement and on to the records that are posted. The
 * small `pale` builder makes pallets out of product and container lines, and the tests trace box
 * counts through whole pallets, split lines, transfers and reprocessings. The last tests cover
 * sales orders and the counting of pallet rows.
 */
import type { UnidadContenedora } from '@tillora/common/traceability/pale'
import type { LineaPedidoVenta } from '@tillora/common/traceability/pedido'
import type { ConfeccionReprocesado } from '@tillora/common/traceability/picking'
import { expect, test } from 'vitest'
import { asTold } from '@/components/common/salesOrderLines/useLineasPedidoVenta'
import { canReplan, countPales, infoPickingOf } from '../reservations/infoPicking'
import { asLinesToReprocess, asReprocessing, asTransfer, asWholePale, summaryOf } from './movement'

type Line = [TipoArticulo: string | number, idPartida: number, Cantidad: number]

/**
 * Fills only the fields that the tests use, hence the cast. Each pallet has one ticked box and one
 * that is not.
 */
const pale = (Id: number, ...lines: Line[]) =>
  ({
    Id,
    NumeroSerie: `${Id}`,
    Existencias: lines.map(([TipoArticulo, idPartida, Cantidad]) => ({
      Articulo: { TipoArticulo, Nombre: `${TipoArticulo}` },
      Partida: { Id: idPartida },
      Cantidad,
    })),
    ArticulosElaborados: [{ Id: 1, checked: true }, { Id: 2 }],
  }) as UnidadContenedora

/**
 * A function, so that each call gives a fresh pallet to compare a used one with.
 */
const twoBatches = () =>
  pale(7, ['Producto', 1, 400], ['Envase', 1, 40], ['Producto', 2, 250], ['Envase', 2, 25])

// 40 and 25 containers make 65 boxes, and the second product line brings the "(+)".
test('a mixed pallet is marked on a copy of its container, and offers all its boxes', () => {
  const read = twoBatches()
  expect(asWholePale(read)).toMatchObject({
    InfoEnvase: { Nombre: 'Envase (+)' },
    CajasDisponibles: 65,
    CajasTraspasar: 65,
  })
  // Fails if the mark were written into the article of the pallet that was passed in.
  expect(read).toEqual(twoBatches())
})

// Batches are matched by id, not by position: batch 1 gets 40 although its container line comes
// last. Two products of one batch share a single container line, so the first takes 40 and the
// second has 0. A lone product is not split and keeps all containers, 40 + 5 = 45, whatever their
// batch.
test.each<[string, Line[], number[]]>([
  [
    'two batches',
    [
      ['Producto', 1, 9],
      ['Producto', 2, 9],
      ['Envase', 2, 25],
      ['Envase', 1, 40],
    ],
    [40, 25],
  ],
  [
    'two products of one batch',
    [
      ['Producto', 1, 9],
      ['Producto', 1, 9],
      ['Envase', 1, 40],
    ],
    [40, 0],
  ],
  [
    'one product, types as numbers',
    [
      ['0', 1, 1],
      [2, 1, 9],
      ['1', 1, 40],
      [1, 2, 5],
    ],
    [45],
  ],
  ['no container', [['Producto', 1, 9]], [0]],
])('boxes offered for reprocessing: %s', (_, lines, expected) => {
  expect(asLinesToReprocess(pale(7, ...lines)).map(line => line.CajasDisponibles)).toEqual(expected)
})

test('a transfer onto a new pallet posts a record for each source, with its ticked boxes only while they are read', () => {
  const InfoNuevoPale = { TipoPale: { Nombre: 'Europeo' }, Ubicacion: null }
  const draft = {
    Base: null,
    InfoNuevoPale,
    Mercancia: [asWholePale(twoBatches()), asWholePale(pale(8, ['Envase', 1, 5]))],
  }

  // Without a base the target gets the fixed name and no boxes of its own, and 65 + 5 = 70 to
  // receive.
  expect(asTransfer(draft, false).Base).toEqual({
    NumeroSerie: 'Nuevo Palé',
    CajasDisponibles: 0,
    CajasTraspasar: 70,
  })
  // Box 2 is not ticked and drops out.
  expect(asTransfer(draft, true).Mercancia[0]?.ArticulosElaborados).toEqual([{ Id: 1, checked: true }])
  const shared = {
    TipoMovimiento: 1,
    UnidadContenedoraDestino: null,
    InfoNuevoPale,
    MercanciaAReprocesar: null,
  }
  expect(infoPickingOf(asTransfer(draft, false), { Id: 0 })).toMatchObject([
    { ...shared, NumeroEnvasesTraspaso: 65, UnidadContenedoraOrigen: { Id: 7, ArticulosElaborados: [] } },
    { ...shared, NumeroEnvasesTraspaso: 5, UnidadContenedoraOrigen: { Id: 8, ArticulosElaborados: [] } },
  ])
})

test('a reprocessing posts one record, and any of its sources may be replanned', () => {
  const taken = { ...pale(8, ['Producto', 3, 9]), LineaPedidoVentaOrigen: { Id: 5 } as LineaPedidoVenta }
  // Pallet 7 splits into two lines and pallet 8 stays one, so the boxes to take are 0, 4 and 8,
  // which add up to the 12 below.
  const Mercancia = [twoBatches(), taken]
    .flatMap(asLinesToReprocess)
    .map((line, n) => ({ ...line, CajasTraspasar: n * 4 }))
  const confeccion = { EnvasesPorPale: 60, Pale: { Nombre: 'Europeo' } } as ConfeccionReprocesado
  // Pallet 9 is the base, so the pallet type of the packaging is sent as null. The base receives
  // the 60 of `EnvasesPorPale`, not the 12 boxes taken.
  const movement = asReprocessing({ Base: asWholePale(pale(9)), Mercancia, InfoNuevoPale: null }, confeccion)

  expect(infoPickingOf(movement, { Id: 4 })).toMatchObject([
    {
      UnidadContenedoraDestino: { Id: 9, CajasTraspasar: 60 },
      NumeroEnvasesTraspaso: 12,
      ConfeccionReprocesado: { Pale: null },
      MercanciaAReprocesar: [
        { IdUnidadLogistica: 7, IdPartida: 1, NumeroEnvases: 0 },
        { IdUnidadLogistica: 7, IdPartida: 2, NumeroEnvases: 4 },
        { IdUnidadLogistica: 8, IdPartida: 3, NumeroEnvases: 8, LineaPedidoVentaOrigen: { Id: 5 } },
      ],
    },
  ])
  // The line of pallet 7 with 0 boxes is posted above but left out of the summary.
  expect(summaryOf(movement)).toBe('7 (4), 8 (8) → 9')
  expect([4, 0, 5].map(idLinea => canReplan([movement], idLinea))).toEqual([true, true, false])
})

// An order with id 0 is removed from the line. One with a real id leaves the line untouched, and
// `toBe` checks that it is even the same object.
test('an order that was filled up for the list does not go back to the ERP', () => {
  const PedidoVenta = { Id: 0, Serie: null, Numero: 0, Cliente: null }
  expect(asTold({ Id: 4, Orden: 1, PedidoVenta })).toEqual({ Id: 4, Orden: 1 })
  const told = { Id: 4, Orden: 1, PedidoVenta: { ...PedidoVenta, Id: 7 } }
  expect(asTold(told)).toBe(told)
})

// Only neighbouring rows of the same pallet count as one: 1, 1, 2 gives 2, but 1, 2, 1 gives 3. An
// id of 0 becomes null, and each row without a pallet counts by itself.
test.each([
  [[1, 1, 2], 2],
  [[1, 2, 1], 3],
  [[0, 0], 2],
])('rows of the pallets %j count as %i', (ids, count) => {
  expect(countPales(ids.map(Id => (Id ? pale(Id) : null)))).toBe(count)
})
