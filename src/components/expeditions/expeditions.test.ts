/*
 * Pins down the pure rules behind the expedition pages: grouping lines, placing pallets in slots,
 * judging a read pallet, wording a load's result, drafting a new line and reading typed order
 * numbers. The small builders below make partial records and cast them to the full types, so a
 * case shows only the fields that its rule depends on. No case needs the ERP or a mounted page.
 */
import type {
  EstadoPaleParaCarga,
  LineaExpedicion,
  LineaPedidoDisponible,
  PalesCargados,
  PosicionPale,
} from '@tillora/common/sales/expedicion'
import type { UnidadContenedora } from '@tillora/common/traceability/pale'
import type { PedidoVenta } from '@tillora/common/traceability/pedido'
import { expect, it } from 'vitest'
import { lineGroupsOf } from './document/lineGroups'
import { SIN_PEDIDO } from './expeditionKind'
import { expedicionOf } from './list/expeditionFilters'
import { findLinea, firstFreeOf, rowsOf, withPosicion } from './loading/posiciones'
import { mayDropInternalReserva, verdictOf } from './loading/readingVerdict'
import { decidingBloqueo } from '@/js/utils/bloqueos'
import { filledUp, lineaFor } from './newOrder/draft'
import { loadResultOf } from './reading/loadResult'

const pale = (Id: number) => ({ Id, NumeroSerie: `S${Id}` }) as UnidadContenedora
/**
 * Without a third argument the slot is empty, as 0 stands for no pallet.
 */
const slot = (Id: number, Estado: number, idPale = 0): PosicionPale => ({
  Id,
  Estado,
  UnidadContenedora: idPale ? pale(idPale) : null,
})
const linea = (fields: object) => ({ CantidadTotalPales: 0, Desglose: [], ...fields }) as LineaExpedicion
const estado = (fields: object) => fields as EstadoPaleParaCarga
const idsOf = (rows: { Id?: number }[]) => rows.map(({ Id }) => Id)

it('groups lines by customer name and address text, in order of appearance', () => {
  const places = [['A', 'x'], ['B', 'x'], ['A', 'y'], ['A', 'x'], [], []]
  const lineas = places.map(([Nombre, Direccion], Id) =>
    linea({ Id, Cliente: Nombre && { Id, Nombre }, Direccion: Direccion && { Direccion } }),
  )
  expect(lineGroupsOf(lineas).map(({ direcciones }) => direcciones.map(({ items }) => idsOf(items)))).toEqual(
    [[[0, 3], [2]], [[1]], [[4, 5]]],
  )
})

it("lists a line's pallets, and those of its first related load once", () => {
  const related = [
    { Desglose: [slot(1, 2, 11), slot(6, 2, 16), slot(7, 1, 17)] },
    { Desglose: [slot(8, 2, 18)] },
  ]
  // Slot 1 is in the related load too, slot 2 is reserved without a pallet, slot 3 is pending but
  // holds one, and 5 stands before 4 to show that list order counts, not the Id.
  const own = linea({
    Desglose: [slot(1, 2, 11), slot(2, 1), slot(3, 0, 13), slot(5, 0), slot(4, 0)],
    RelacionesConOtrasCargas: related,
  })

  // Slot 1 appears once, as the line's own and enabled. Slot 8 is missing because it belongs to
  // the second related load.
  expect(rowsOf(own, 'loaded')).toMatchObject([
    { Id: 1, disabled: false },
    { Id: 6, disabled: true },
  ])
  // Whatever holds a pallet and is not loaded counts as reserved, so pending slot 3 is listed and
  // empty slot 2 is not.
  expect(idsOf(rowsOf(own, 'reserved'))).toEqual([3, 7])
  expect(firstFreeOf(own)?.Id).toBe(5)
  // Slot 7 is known only from the related load, so the change is made there and its pallet moves
  // from the reserved list to the loaded one.
  expect(idsOf(rowsOf(withPosicion(own, { Id: 7, Estado: 2 }), 'loaded'))).toEqual([1, 6, 7])
  expect(idsOf(rowsOf(withPosicion(own, slot(3, 2, 13)), 'loaded')), 'a known slot is replaced').toEqual([
    1, 3, 6,
  ])
  // Slot 9 is unknown and brings a pallet, so it replaces slot 5, the first free one, and the
  // number of slots stays at five.
  expect(idsOf(withPosicion(own, slot(9, 1, 19)).Desglose), 'a new id takes the free place').toEqual([
    1, 2, 3, 9, 4,
  ])
})

it('finds a line again by its id, and never its twin', () => {
  const twins = [1, 2, 3].map(Id => linea({ Id, LineaPedidoVenta: { Id: 7 } }))
  expect(findLinea(twins, twins[1]!)?.Id).toBe(2)
  expect(findLinea(twins.slice(0, 2), twins[2]!)).toBeUndefined()
  // A wanted line without an Id is matched by its order line, and the first match wins.
  expect(findLinea(twins, linea({ LineaPedidoVenta: { Id: 7 } }))?.Id).toBe(1)
})

// The reader stands on loading order 1 and sales order A/5. The first row shows that loaded
// outranks reserved, and the third that a reservation on this loading order outranks one for
// another sales order.
it.each([
  ['loadedHere', { CargadoOrdenCarga: true, ReservadoOrdenCarga: true, OrdenCargaReserva: { Id: 1 } }],
  ['loadedElsewhere', { CargadoOrdenCarga: true, OrdenCargaReserva: null }],
  [
    'reservedHere',
    { ReservadoOrdenCarga: true, OrdenCargaReserva: { Id: 1 }, PedidoVentaReserva: { Serie: 'B' } },
  ],
  ['reservedElsewhere', { ReservadoOrdenCarga: true, OrdenCargaReserva: { Id: 2 } }],
  ['forOtherPedido', { PedidoVentaReserva: { Serie: 'B', Numero: 5 } }],
  ['free', { PedidoVentaReserva: { Serie: 'A', Numero: 5 } }],
  ['free', { PedidoVentaReserva: { Serie: null, Numero: 5 } }, ''],
])('a read pallet is %s', (verdict, fields, Serie = 'A') =>
  expect(verdictOf(estado(fields), 1, { Serie, Numero: 5 } as PedidoVenta)).toBe(verdict),
)

// The answers follow the rules in the order null, 0, 1, 2. An internal customer with a related
// supplier passes only under rule 1, one without passes under 1 and 2, and a customer that is not
// internal passes under none.
it.each([
  [{ ClienteInterno: true, ProveedorRelacionado: { Id: 1 } }, [false, false, true, false]],
  [{ ClienteInterno: true }, [false, false, true, true]],
  [{ ClienteInterno: false }, [false, false, false, false]],
])('the reservation of %j may go by the rules none, 0, 1, 2: %j', (Cliente, answers) =>
  expect(
    [null, 0, 1, 2].map(rule => mayDropInternalReserva(estado({ PedidoVentaReserva: { Cliente } }), rule)),
  ).toEqual(answers),
)

// One refused pallet gives just its own reason, several are named with the reason of the first,
// and a mixed result gets a general sentence with the first reason. The count covers accepted
// pallets only.
it.each([
  [[1], [], 'Palé S1 cargado correctamente', 1],
  [[1, 2], [], 'Los Palés S1, S2 se han cargado correctamente', 2],
  [[], [3], 'No 3', 0],
  [[], [3, 4], 'Los Palés S3, S4 No se han cargado correctamente. No 3', 0],
  [[1], [3], 'Varios palés no han sido cargados. No 3', 0],
])('a load with %j in and %j refused says "%s"', (ok, refused, message, count) => {
  const Tag: PalesCargados = {
    OK: ok.map(id => ({ valor: true, mensaje: null, tag: slot(id, 2, id) })),
    ERROR: refused.map(id => ({ valor: false, mensaje: `No ${id}`, tag: pale(id) })),
  }
  const result = loadResultOf({ Valor: true, Mensaje: '', Tag }, SIN_PEDIDO.text)
  expect([result?.message, result?.loaded.length]).toEqual([message, count])
})

it.each([
  [10, 4, 4],
  [4, 0, -2],
])(
  'of %i ordered pallets, with 6 on loads, a new line may take %i and asks for %i',
  (CantidadPales, most, asked) => {
    // 2 assigned, 1 loaded and 3 reserved make the 6 pallets already on loads. Of 10 ordered, 4
    // remain for the new line; of 4 ordered, -2 remain, so the total stops at 0 while the asked
    // number keeps the shortfall.
    const taken = { CantidadPosicionesAsignadas: 2, CantidadPalesCargados: 1, CantidadPalesReservados: 3 }
    const made = lineaFor({ LineaPedidoVenta: { CantidadPales }, ...taken } as LineaPedidoDisponible)
    expect(made).toMatchObject({ CantidadTotalPales: most, CantidadPales: asked })
    expect(filledUp(made, asked).Desglose).toHaveLength(most)
    // Filling up returns a new line and must leave the draft it was given without slots.
    expect(made.Desglose).toEqual([])
  },
)

it('the last block of the gravest type decides', () => {
  // Motivo is the block's position in the call, which shows which block has decided.
  const blocks = (...tipos: (5 | 10 | 15)[]) =>
    decidingBloqueo({ Bloqueos: tipos.map((TipoBloqueo, n) => ({ TipoBloqueo, Motivo: `${n}` })) })
  // The lower number is the graver type: 10 beats 15 here, and the second of the two tens decides.
  // Below, 5 beats 10 although it comes first.
  expect(blocks(15, 10, 10)).toMatchObject({ motivo: '2', refuses: true })
  expect(blocks(5, 10)).toMatchObject({ motivo: '0', nameKey: 'common.outOfUse' })
  expect(blocks(15)).toMatchObject({ refuses: false })
  expect(blocks()).toBeUndefined()
})

// Anything after a second slash is dropped.
it('reads a typed loading order with or without its series', () =>
  expect(['121', 'OC/121/2'].map(expedicionOf)).toEqual([{ Numero: '121' }, { Serie: 'OC', Numero: '121' }]))
