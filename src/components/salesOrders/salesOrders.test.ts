/*
 * Pins down how an order being edited on one device is kept apart from, merged with and compared
 * to the one the ERP holds. Small builders make orders, lines and articles with just the fields a
 * case needs, and the tests pass them through the order, line and packaging functions. Most of the
 * weight lies on withLocalWork, refreshed and changedHere, where a local order, an earlier copy of
 * it and a newer one from the ERP meet. The rest covers prices, dates, addresses, percentages and
 * the choice of packaging. The tests share constants but no order state, so they can run in any
 * sequence.
 */
import type { LineaPedidoVenta, PedidoVenta } from '@tillora/common/sales/pedidoVenta'
import type { Articulo } from '@tillora/common/traceability/articulo'
import type { Confeccion } from '@tillora/common/traceability/envasado'
import { afterEach, expect, it, vi } from 'vitest'
import { changeSince } from '@/js/common/erp/onNow'
import { fechaOf, usualDireccion } from './header/cabecera'
import { groupLineas, nextIdTemporal, replaceLinea } from './lines/lineas'
import { changedHere } from './order/changedHere'
import { copyOf, lackOf } from './order/pedido'
import {
  changesSince,
  hasUnsavedChanges,
  newIdsOf,
  refreshed,
  withLocalWork,
  type PedidoInHand,
} from './order/pedidoInHand'
import { groupHabituales, withPackagesPerPallet } from './productLine/confeccionesHabituales'
import { parsePrecio, usualUnidad } from './productLine/precio'
import { useEnvasadoChoice } from './productLine/useEnvasadoChoice'
import { percentageOf } from './reservas'
import { monthsFromToday } from './search/pedidoFilters'

/**
 * An Id of 0 marks a line that the ERP has not saved yet; such lines are told apart by IdTemporal.
 * A PaleMixto of 0 means that the line is on no mixed pallet.
 */
const linea = (Id: number, rest?: Partial<LineaPedidoVenta>): LineaPedidoVenta => ({
  Id,
  IdTemporal: 0,
  TipoLinea: 0,
  PaleMixto: 0,
  ...rest,
})
const pedido = (lineasPedidoVenta: LineaPedidoVenta[], Referencia = 'ERP') =>
  ({ Id: 1, Referencia, lineasPedidoVenta }) as PedidoVenta
/**
 * Starts without any copy to compare with. A case adds the one its outcome depends on, such as
 * initStateOrder for unsaved changes or savedOrder for a new order that has just been sent.
 */
const inHand = (actualOrder: PedidoVenta, rest?: Partial<PedidoInHand>): PedidoInHand => ({
  actualOrder,
  orderChanges: {},
  orderFromErp: null,
  savedOrder: null,
  initStateOrder: null,
  ...rest,
})
const articulo = (Nombre: string, rest?: Partial<Articulo>): Articulo => ({
  Id: 1,
  Codigo: '',
  Nombre,
  ...rest,
})

// One test sets the system time, which would otherwise stay in force for those after it.
afterEach(() => void vi.useRealTimers())

it('tells saved lines apart by id alone, and never gives a temporary id twice', () => {
  const edited = linea(3, { Precio: 2 })
  expect(replaceLinea([linea(1), linea(0), linea(3)], edited)).toEqual([linea(1), linea(0), edited])
  expect(replaceLinea([linea(1), linea(0)], linea(0, { Precio: 2 }))[0]).toEqual(linea(1))
  expect(nextIdTemporal([])).toBe(0)
  // Three saved lines give 3 although their temporary ids are all 0; with unsaved lines the result
  // also lies above the highest temporary id, so 1 leads to 2.
  expect(nextIdTemporal([linea(1), linea(2), linea(3)])).toBe(3)
  expect(nextIdTemporal([linea(0, { IdTemporal: 1 })])).toBe(2)
  // The second list counts too: its 4 is higher than anything in the first, hence 5.
  expect(nextIdTemporal([linea(1)], [linea(0, { IdTemporal: 4 })])).toBe(5)
})

it.each([
  [3, 80, 0],
  [0, 80, expect.stringContaining('0 × Limón')],
  [3, 0, expect.stringContaining('3 × Limón')],
])(
  'of %d pallets with %d packages, tells what may have been forgotten',
  (CantidadPales, EnvasesPorPalet, lack) => {
    // A count of 0 on either side is reported with the pallets and the product; a line with both
    // counts gives 0, meaning nothing to tell.
    const nueva = linea(0, { Articulo: articulo('Limón'), CantidadPales, EnvasesPorPalet })
    expect(lackOf(pedido([nueva]))).toEqual(lack)
  },
)

it('groups lines by kind, and mixed pallets as they first occur', () => {
  const lineas = [3, 1, 3, 0].map((PaleMixto, n) => linea(n + 1, { PaleMixto }))
  const groups = groupLineas([linea(8, { TipoLinea: 1 }), linea(9, { TipoLinea: 7 }), ...lineas])
  expect(groups.map(({ items }) => items.map(({ Id }) => Id))).toEqual([[4], [8], [1, 3], [2]])
})

it('keeps what was entered on the device through a refresh', () => {
  // The copies lose their saved ids and get temporary ids 0 and 1, which makes them new lines for
  // the merge below.
  const copies = copyOf(
    pedido([linea(5, { Precio: 5, LineaEditada: true }), linea(6, { Precio: 6, LineaEditada: true })]),
  )
  const local = pedido([
    linea(1, { Precio: 9 }),
    linea(2, { Precio: 2, LineaEditada: true }),
    ...copies.lineasPedidoVenta,
  ])
  const hand = inHand(local, { orderChanges: { Referencia: 'mine' } })
  const merged = withLocalWork(hand, pedido([linea(1, { Precio: 1 }), linea(2)]))
  expect(merged.Referencia).toBe('mine')
  expect(merged.lineasPedidoVenta.map(({ Id, IdTemporal, Precio }) => [Id, IdTemporal, Precio])).toEqual([
    [1, 0, 1],
    [2, 0, 2],
    [0, 0, 5],
    [0, 1, 6],
  ])
})

it('knows its new lines again however the ERP keeps them', () => {
  const Articulo = articulo('Limón')
  const sent = pedido([
    linea(0, { IdTemporal: 4, Articulo, CantidadPales: 2 }),
    linea(0, { IdTemporal: 5, TipoLinea: 1, TextoLinea: 'Sin flejes<div>A &amp; B</div>' }),
  ])
  const now = pedido([
    linea(7, { TipoLinea: 1, TextoLinea: 'Condiciones de venta' }),
    linea(8, { Articulo, CantidadPales: 2, TextoLinea: '' }),
    linea(9, { TipoLinea: 1, TextoLinea: '<p>Sin flejes</p> <p>A & B</p>' }),
  ])
  expect([...newIdsOf(sent, now)!]).toEqual([
    [4, 8],
    [5, 9],
  ])
})

it('of a line that was changed here sends only those fields, on what the ERP has now', () => {
  const before = linea(1, { CantidadPales: 2, Precio: 1, Lote: { Id: 0, Codigo: 'A' } })
  // Still carries the old price of 1. It equals the one in before, so it does not count as a
  // change made here.
  const here = { ...before, CantidadPales: 7, Lote: { Id: 0, Codigo: 'B' }, LineaEditada: true }
  const now = { ...before, Precio: 1.2, Observaciones: { Texto: 'there' } }
  const hand = inHand(pedido([here]), { orderFromErp: pedido([before]) })
  const [merged] = withLocalWork(hand, pedido([now])).lineasPedidoVenta
  // Three-way merge: the pallets (2 to 7) and the lot (A to B) differ from before and come from
  // here, while the price 1.2 and the remark come from the ERP. Sending the whole local line would
  // undo the colleague's price.
  expect(merged).toEqual({ ...now, CantidadPales: 7, Lote: here.Lote, LineaEditada: true })
})

it.each([
  ['late reservations', pedido([linea(1, { LineaReserva: [] })]), pedido([linea(1)]), false],
  ['a line less', pedido([]), pedido([linea(1)]), true],
  ['a new line before the snapshot', pedido([linea(0)]), null, true],
  ['nothing before the snapshot', pedido([linea(1)]), null, false],
])('unsaved changes: %s', (_, now, initStateOrder, expected) => {
  // Reservations that load after the snapshot are no edit, but a missing line is. Without a
  // snapshot only a line that has no id yet shows that there is something to save.
  expect(hasUnsavedChanges(inHand(now, { initStateOrder }))).toBe(expected)
})

it('has no unsaved changes once the ERP has deleted a line', () => {
  const hand = inHand(pedido([linea(1)]), { initStateOrder: pedido([linea(1), linea(2)]) })
  expect(hasUnsavedChanges({ ...hand, ...refreshed(hand, pedido([linea(1)])) })).toBe(false)
})

const texto = (Id: number, TextoLinea: string, IdTemporal = 0) =>
  linea(Id, { TipoLinea: 1, TextoLinea, IdTemporal })

it.each<[string, LineaPedidoVenta[], Partial<PedidoVenta>, string[]]>([
  ['nothing', [texto(0, 'uno'), texto(0, 'uno', 1)], {}, []],
  ['an edited line', [texto(0, 'UNO'), texto(0, 'uno', 1)], {}, ['7 UNO']],
  ['a new line', [texto(0, 'uno'), texto(0, 'uno', 1), texto(0, 'dos', 2)], {}, ['0 dos']],
  ['the hour', [texto(0, 'uno'), texto(0, 'uno', 1)], { FechaSalida: '2024-03-07T07:05:00' }, []],
])('a new order goes on as the saved one with what has changed since: %s', (_, lineas, cabecera, unsaved) => {
  // The order as it was sent, still with Id 0. Its two lines have the same text on purpose: only
  // their sequence tells which becomes 7 and which 8.
  const sent = { ...pedido([texto(0, 'uno'), texto(0, 'uno', 1)]), Id: 0 }
  const hand = inHand({ ...sent, ...cabecera, lineasPedidoVenta: lineas }, { savedOrder: sent })
  // The reply gives the order and its lines their ids while hand may already hold later edits.
  // Those must survive as changes to the saved order, or a second save would create the lines
  // again.
  const next = refreshed(hand, pedido([texto(7, 'uno'), texto(8, 'uno')]))
  expect(next.orderChanges).toEqual(cabecera)
  expect(next.actualOrder).toMatchObject({ Id: 1, ...cabecera })
  // What is left to save is a line without an id or one marked as edited. For the edited line that
  // is 7 with its new text, for the added one 0, and for a changed hour no line at all.
  const left = next.actualOrder.lineasPedidoVenta.filter(({ Id, LineaEditada }) => !Id || LineaEditada)
  expect(left.map(({ Id, TextoLinea }) => `${Id} ${TextoLinea}`)).toEqual(unsaved)
  // A header change counts as unsaved as well, even when no line differs from what was sent.
  expect(changesSince(sent, hand).isAny).toBe(unsaved.length > 0 || 'FechaSalida' in cabecera)
})

it("gives a new mixed pallet another number than a colleague's new one, and leaves those of the order", () => {
  const before = [linea(1, { PaleMixto: 1 })]
  // Pallet 1 exists in the order already; 2 and 3 are new here.
  const here = [1, 2, 2, 3, 0].map((PaleMixto, n) => linea(0, { IdTemporal: n + 1, PaleMixto }))
  const hand = inHand(pedido([...before, ...here]), { orderFromErp: pedido(before) })
  const merged = withLocalWork(hand, pedido([...before, linea(7, { PaleMixto: 2 }), linea(8)]))
  // The local line on pallet 1 joins the existing one. The colleague has used 2 meanwhile, so both
  // local lines of 2 move together to 4, as 3 is taken here. Lines on 0 stay off mixed pallets.
  expect(merged.lineasPedidoVenta.map(({ PaleMixto }) => PaleMixto)).toEqual([1, 2, 0, 1, 4, 4, 3, 0])
})

const limon = (rest?: Partial<LineaPedidoVenta>) =>
  linea(1, { Articulo: articulo('Limón'), CantidadPales: 2, EnvasesPorPalet: 80, Precio: 1, ...rest })

it.each<[string, Partial<LineaPedidoVenta>, LineaPedidoVenta[], string | undefined]>([
  ['another price', { CantidadPales: 7 }, [limon({ Precio: 1.25 })], undefined],
  ['the same pallets', { CantidadPales: 7 }, [limon({ CantidadPales: 7 })], undefined],
  ['other pallets', { CantidadPales: 7 }, [limon({ CantidadPales: 4 })], '2 × Limón · 80 ×  → 4 × Limón'],
  [
    'other packages on each',
    { CantidadPales: 7 },
    [limon({ EnvasesPorPalet: 70 })],
    '80 ×  → 2 × Limón · 70',
  ],
  ['another product', { Precio: 3 }, [limon({ Articulo: articulo('Pomelo') })], 'Limón · 1,00 /  → Pomelo'],
  ['no such line', { Observaciones: { Texto: 'here' } }, [], 'Limón → –'],
])(
  'of a line that was changed here, another tablet has made %s',
  (_, changes, lineasPedidoVenta, told = '') => {
    const shown = pedido([limon()])
    const hand = inHand(pedido([limon({ ...changes, LineaEditada: true })]))
    // A conflict depends on what was changed here. With the pallets changed, a new price elsewhere
    // is no reason to stop, and neither is the same count of 7 reached on both sides; other
    // pallets or other packages on each are. A different product or a deleted line is reported
    // even for a small edit.
    const reason = changeSince({ shown, judgedBy: changedHere(hand, shown) }, pedido(lineasPedidoVenta))
    expect(reason ?? '').toContain(told)
    // An empty told is contained in any text, so this check is the one that proves that no reason
    // was given.
    expect(!!reason).toBe(!!told)
  },
)

it("sends what was chosen here over a colleague's choice, but no address of another customer", () => {
  const of = (Nombre: string, Referencia: string) => ({
    ...pedido([], Referencia),
    Cliente: { Id: 1, Nombre },
  })
  const [shown, now] = [of('Albufera', 'ERP'), of('Polder', 'there')] as PedidoVenta[]
  const changeAfter = (orderChanges: Partial<PedidoVenta>) =>
    changeSince({ shown: shown!, judgedBy: changedHere(inHand(shown!, { orderChanges }), shown!) }, now!)
  const DireccionEnvio = { Id: 1 } as PedidoVenta['DireccionEnvio']
  // Both sides changed the reference, and the one entered here wins without a warning.
  expect(changeAfter({ Referencia: 'here' })).toBeUndefined()
  // The customer was chosen here together with the address, so the two still belong together
  // whatever the ERP holds. The address alone, as in the next case, would end up with the customer
  // that a colleague has put in.
  expect(changeAfter({ DireccionEnvio, Cliente: shown!.Cliente })).toBeUndefined()
  expect(changeAfter({ DireccionEnvio })).toContain('Albufera → Polder')
})

it('tells what another tablet has written before a text from here replaces it', () => {
  const of = (Texto: string, linea: string) => ({
    ...pedido([texto(1, linea)]),
    Observaciones: { Texto },
  })
  const shown = of('Llamar', 'uno')
  const here = {
    ...of('Llamar antes', 'UNO'),
    lineasPedidoVenta: [{ ...texto(1, 'UNO'), LineaEditada: true }],
  }
  const judgedBy = changedHere(inHand(here, { orderChanges: { Observaciones: here.Observaciones } }), shown)
  const changeIn = (now: PedidoVenta) => changeSince({ shown, judgedBy }, now)
  expect(changeIn(shown)).toBeUndefined()
  // The colleague wrote the same words with markup around them, so replacing them loses nothing.
  expect(changeIn(of('<b>Llamar antes</b>', 'UNO'))).toBeUndefined()
  // Tags are dropped from the message and a line break becomes a space, so both texts can be read
  // on one line.
  expect(changeIn(of('Llamar<br>Muelle 3', 'uno'))).toContain('Llamar → Llamar Muelle 3')
  expect(changeIn(of('Llamar', 'dos'))).toContain('uno → dos')
})

it('reads prices and picks their unit', () => {
  // A trailing separator is accepted, as it occurs while typing. Three decimals exceed the limit
  // of 2, and a price needs a digit before the comma, so ',5' is refused like the empty text and
  // the negative one.
  expect(['12,34', '12.', '12,345', ',5', '', '-1'].map(text => parsePrecio(text, 2))).toEqual([
    12.34,
    12,
    undefined,
    undefined,
    undefined,
    undefined,
  ])
  const unidades = ['CAJA', 'kg', 'KGR'].map((Codigo, Id) => ({ Id, Codigo, Nombre: '' }))
  // KGR is chosen although it stands last and 'kg' precedes it; without it the list's CAJA serves,
  // and an empty list gives nothing.
  expect([unidades, unidades.slice(0, 1), []].map(list => usualUnidad(list)?.Codigo)).toEqual([
    'KGR',
    'CAJA',
    undefined,
  ])
})

it.each([
  [2, 3, 67],
  [199, 200, 100],
  [1, 201, 0],
  [5, 0, 0],
  [3, 2, 150],
])('%i of %i packages are %i per cent', (made, total, expected) => {
  // Rounds to whole numbers: 199 of 200 is 99.5 and becomes 100, while 1 of 201 becomes 0. A total
  // of 0 gives 0 instead of a division by zero, and more than the total is not capped, so 3 of 2
  // is 150.
  expect(
    percentageOf([
      { Id_PedidoVenta: 1, Id_LineaPedidoVenta: 1, CantidadEnvaseRealizadoReal: made, CantidadTotal: total },
    ]),
  ).toBe(expected)
})

it('writes dates as the ERP takes them', () => {
  vi.setSystemTime(new Date(2023, 2, 31))
  // February 2023 has 28 days, so its 31st becomes 3 March; 31 April becomes 1 May.
  expect([monthsFromToday(-1), monthsFromToday(1)]).toEqual(['2023-03-03', '2023-05-01'])
  // The given time replaces the 15 hours of the date, and a one-digit hour is padded.
  expect(fechaOf(new Date(2024, 2, 7, 15), '7:05')).toBe('2024-03-07T07:05:00')
})

it.each([
  [['Fiscal!', 'Envio', 'Envio!'], 2],
  [['Envio', 'Envio'], undefined],
  [['Fiscal!', 'Envio'], 1],
])('of the addresses %j proposes number %s', (usos, expected) => {
  const direcciones = usos.map((uso, Id) => ({
    Id,
    Nombre: '',
    Direccion: '',
    UsoDireccion: uso.replace('!', ''),
    UsoDefecto: uso.endsWith('!'),
  }))
  // Ids are positions in the list. The default shipping address wins (2); a single shipping
  // address serves without being a default (1). Two without a default leave the choice open, and a
  // fiscal default is not proposed.
  expect(usualDireccion(direcciones)?.Id).toBe(expected)
})

const caja = articulo('caja', { TipoArticulo: '1', Marca: articulo('de la caja') })
const compuesto = articulo('LIMÓN', {
  PeticionNumeroSerie: true,
  Composicion: { Componentes: [{ Componente: caja, Cantidad: 60, CantidadVariable: false }] },
})

it('applies a composition only to a product that is chosen by itself', () => {
  const { envasado, chooseProducto, applyConfeccion } = useEnvasadoChoice(null)
  applyConfeccion({ Producto: compuesto, EnvasesPorPalet: 5 })
  // A packaging brings its own count, so the 5 stays and the product's composition fills in
  // nothing.
  expect(envasado).toMatchObject({ envase: null, marca: null, envasesPorPale: 5, isCountFixed: false })
  chooseProducto(compuesto)
  // Now the component caja supplies packaging and brand, and its quantity of 60 replaces the 5.
  // The count is fixed because CantidadVariable is false.
  expect(envasado).toMatchObject({ envase: caja, marca: caja.Marca, envasesPorPale: 60, isCountFixed: true })
  chooseProducto(articulo('otro'))
  expect(envasado.isCountFixed).toBe(false)
})

it('empties a packaging of another product', () => {
  const { envasado, chooseConfeccion, chooseProducto, applyConfeccion } = useEnvasadoChoice(null)
  const naranja = articulo('naranja')
  const limon = articulo('limón', { Id: 2 })
  const confeccion = { Id: 9, Producto: naranja, EnvasesPorPalet: 5 } as Confeccion
  chooseConfeccion(confeccion)
  chooseProducto(null)
  // A copy with the same Id is the same product, so the packaging survives both the emptied field
  // and the new object.
  chooseProducto({ ...naranja })
  expect(envasado.confeccion).toBe(confeccion)
  chooseProducto(limon)
  expect(envasado.confeccion).toBe(null)
  chooseConfeccion(confeccion)
  applyConfeccion({ Producto: limon, EnvasesPorPalet: 5 })
  // Applying a packaging for limón also drops the chosen one, which belongs to naranja.
  expect(envasado.confeccion).toBe(null)
})

it('keeps a packaging without a product for the first product chosen', () => {
  const { envasado, chooseConfeccion, chooseProducto } = useEnvasadoChoice(null)
  chooseConfeccion({ Id: 9, EnvasesPorPalet: 5 } as Confeccion)
  chooseProducto(articulo('naranja'))
  expect(envasado.confeccion?.Id).toBe(9)
  chooseProducto(null) // The field is emptied before another can be chosen.
  chooseProducto(articulo('limón', { Id: 2 }))
  // The first product has claimed the packaging, and emptying the field in between does not
  // release it for another.
  expect(envasado.confeccion).toBe(null)
})

it('drops a whole packaging for one blocked article', () => {
  const { envasado, sheet, applyConfeccion } = useEnvasadoChoice(null)
  const Envase = articulo('', {
    Bloqueos: [
      { TipoBloqueo: 10, Motivo: 'rota' },
      { TipoBloqueo: 15, Motivo: 'ojo' },
    ],
  })
  applyConfeccion({ Producto: compuesto, Envase, Palet: articulo('palé'), Marca: caja, EnvasesPorPalet: 5 })
  // Only the packaging article is blocked, yet product, pallet and brand are refused with it and
  // the count is 0, so no half-filled choice remains.
  expect(envasado).toMatchObject({ producto: null, envase: null, pale: null, marca: null, envasesPorPale: 0 })
  expect(sheet).toMatchObject({ opened: true, state: 'ERROR', subtitle1: 'rota' })
})

it('lists usual packagings by address and product name', () => {
  const habituales = [
    { Producto: compuesto, Direccion: { Id: 2 }, EnvasesPorPalet: 50 },
    { EnvasesPorPalet: 7 },
  ].map(withPackagesPerPallet)
  const shown = (text: string) =>
    groupHabituales(habituales, undefined, text).map(
      ({ Estado, items }) => `${Estado} ${items[0]?.EnvasesPorPalet}`,
    )
  // The first entry counts 60 from its product's composition instead of 50; the second has no
  // product and keeps 7. An entry without an address falls under the current one, here undefined.
  expect(shown('')).toEqual(['Dirección actual 7', 'Otras direcciones 60'])
  // The search ignores case but not accents, and a text leaves out the entry that has no product.
  expect([shown('limón'), shown('limon')]).toEqual([['Otras direcciones 60'], []])
})
