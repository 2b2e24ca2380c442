import { findRecord } from '@tillora/common/entidad'
import type { LineaPedidoVenta, PedidoVenta } from '@tillora/common/sales/pedidoVenta'
import { useAppOrdersStore } from '@/js/stores/appOrders'
import { deepToRaw } from '@/js/utils/deepToRaw'
import { keyOf, kindOf, nextPaleMixto } from '../lines/lineas'
import { changedFields, isUnsaved } from './pedido'

/** The order that is worked on, and what its changes are told by. The store has the same fields. */
export interface PedidoInHand {
  /** As the screen shows it, with all that has been entered. */
  actualOrder: PedidoVenta
  /** What has been changed here outside the lines. */
  orderChanges: Partial<PedidoVenta>
  /** As the ERP had it when it was last read. Null for a new one. */
  orderFromErp: PedidoVenta | null
  /** As it was sent and saved, until it is read again. */
  savedOrder: PedidoVenta | null
  /** As it was when editing began. Null in the first moments. */
  initStateOrder: PedidoVenta | null
}

/** As it is now: what is entered later does not change this. */
export function pedidoInHand(): PedidoInHand | undefined {
  const { actualOrder, orderChanges, orderFromErp, savedOrder, initStateOrder } = useAppOrdersStore()
  if (actualOrder) return { actualOrder, orderChanges, orderFromErp, savedOrder, initStateOrder }
}

const withoutReservas = (pedido: PedidoVenta) =>
  JSON.stringify(pedido, (key, value) =>
    key === 'LineaReserva' || key === 'LineasReserva' ? undefined : value,
  )

export const hasUnsavedChanges = ({ actualOrder, orderChanges, initStateOrder }: PedidoInHand) =>
  Object.keys(orderChanges).length > 0 ||
  actualOrder.lineasPedidoVenta.some(isUnsaved) ||
  (!!initStateOrder && withoutReservas(initStateOrder) !== withoutReservas(actualOrder))

/** Two tablets may give their new mixed pallets one number: the pallet from here then gets the next free one. */
function withFreeNumbers(unsaved: LineaPedidoVenta[], before: LineaPedidoVenta[], now: LineaPedidoVenta[]) {
  const numbersIn = (lineas: LineaPedidoVenta[]) => new Set(lineas.map(({ PaleMixto }) => PaleMixto))
  const [known, taken] = [numbersIn(before), numbersIn(now)]
  let free = nextPaleMixto([...now, ...unsaved])
  const moved = new Map<number, number>()
  for (const number of numbersIn(unsaved))
    if (number && taken.has(number) && !known.has(number)) moved.set(number, free++)
  return unsaved.map(linea => ({ ...linea, PaleMixto: moved.get(linea.PaleMixto) ?? linea.PaleMixto }))
}

/** What the ERP has `now`, with all that was entered here and is not saved yet. */
export function withLocalWork(
  { actualOrder, orderChanges, orderFromErp }: PedidoInHand,
  now: PedidoVenta,
): PedidoVenta {
  const saved = now.lineasPedidoVenta.map(linea => {
    const here = findRecord(actualOrder.lineasPedidoVenta, linea)
    const LineaReserva = here?.LineaReserva
    if (!here?.LineaEditada) return { ...linea, LineaReserva }
    const before = findRecord(orderFromErp?.lineasPedidoVenta, linea)
    return before ? { ...linea, ...changedFields(before, here), LineaEditada: true, LineaReserva } : here
  })
  // New lines keep their numbers, by which they are known again once they are saved.
  const unsaved = actualOrder.lineasPedidoVenta.filter(({ Id }) => !Id)
  const numbered = withFreeNumbers(unsaved, orderFromErp?.lineasPedidoVenta ?? [], now.lineasPedidoVenta)
  return deepToRaw({ ...now, ...orderChanges, lineasPedidoVenta: [...saved, ...numbered] })
}

/** What has been changed and entered since the order went out as `sent`. */
export function changesSince(sent: PedidoVenta, { actualOrder, orderChanges }: PedidoInHand) {
  const { lineasPedidoVenta, ...cabecera } = actualOrder
  const changes: Partial<PedidoVenta> = changedFields(sent, actualOrder.Id ? orderChanges : cabecera)
  const lineas = lineasPedidoVenta.filter(isUnsaved).filter(linea => {
    const asSent = sent.lineasPedidoVenta.find(other => keyOf(other) === keyOf(linea))
    if (!asSent) return true
    const { IdTemporal, LineaReserva } = asSent
    return Object.keys(changedFields(asSent, { ...linea, IdTemporal, LineaReserva })).length > 0
  })
  return { changes, lineas, isAny: lineas.length > 0 || Object.keys(changes).length > 0 }
}

/** The ERP may keep a text with other markup and blanks. */
const lettersOf = (markup?: string | null) =>
  new DOMParser().parseFromString(markup ?? '', 'text/html').body.textContent.replace(/\s/g, '')

/** By `IdTemporal`, the ids that the ERP has given to the new lines of `sent`. Undefined unless it has them all. */
export function newIdsOf(sent: PedidoVenta, now: PedidoVenta) {
  const enteredIn = (linea: LineaPedidoVenta) =>
    kindOf(linea) === 'text' ? lettersOf(linea.TextoLinea) : `${linea.Articulo?.Id} ${linea.CantidadPales}`
  const free = now.lineasPedidoVenta.filter(linea => !findRecord(sent.lineasPedidoVenta, linea))
  const ids = new Map<LineaPedidoVenta['IdTemporal'], number>()
  for (const linea of sent.lineasPedidoVenta.filter(({ Id }) => !Id)) {
    const at = free.findIndex(other => enteredIn(other) === enteredIn(linea))
    if (at < 0) return
    ids.set(linea.IdTemporal, free.splice(at, 1)[0]!.Id)
  }
  return ids
}

/** What is still to be saved once the ERP has the order as it was `sent`. */
function restAfter(sent: PedidoVenta, hand: PedidoInHand, now: PedidoVenta): PedidoInHand {
  const { changes, lineas } = changesSince(sent, hand)
  const ids = newIdsOf(sent, now)
  const lineasPedidoVenta = lineas.map(linea => {
    const Id = linea.Id || (ids?.get(linea.IdTemporal) ?? 0)
    return { ...linea, Id, LineaEditada: !!Id }
  })
  const actualOrder = { ...hand.actualOrder, lineasPedidoVenta }
  return { ...hand, actualOrder, orderChanges: changes, orderFromErp: sent }
}

/** The order in hand as it goes on, once the ERP's has been read. */
export function refreshed(hand: PedidoInHand, now: PedidoVenta) {
  const rest = hand.savedOrder ? restAfter(hand.savedOrder, hand, now) : hand
  return {
    actualOrder: withLocalWork(rest, now),
    orderChanges: rest.orderChanges,
    orderFromErp: now,
    savedOrder: null,
    initStateOrder: null, // What the ERP has changed, or a line that it has deleted, is not unsaved.
  }
}
