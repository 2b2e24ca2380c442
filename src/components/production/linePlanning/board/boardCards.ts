import type { OperacionesDeEntidad } from '@tillora/common/personalizacion'
import type { PedidoPlanificadoParaPaletizado } from '@tillora/common/traceability/pedido'
import type { PalesDeParte } from '@tillora/common/traceability/planificacion'
import dayjs from 'dayjs'

/** The parts of a divided order line share all their ids, hence the key. */
export type Card = PedidoPlanificadoParaPaletizado & {
  key: number
  /** `Dividido` is also what the ERP calls an order line at two points. */
  isDividedHere?: boolean
}

export interface PendingFilter {
  date: { Init?: Date; End?: Date } | null
  customerName: string | null
  reference: string | null
}

export const NO_FILTER: PendingFilter = { date: null, customerName: null, reference: null }

/** The name under which the ERP keeps the board's custom operations. */
export const BOARD_FORM = 'frmGestionLineaProduccion'

let lastKey = 0
export const asCard = (pedido: PedidoPlanificadoParaPaletizado): Card => ({ ...pedido, key: ++lastKey })

/** 0 while it is at no point. */
export const planningIdOf = (card: Card) => card.IdPartesProduccionPrevistoSalidaPuntoPaletizado
export const parteIdOf = (card: Card) => card.ParteProduccionPrevistoSalida?.Id

const isSamePedido = (card: Card, other: Card) =>
  card.IdLineaPedidoVenta === other.IdLineaPedidoVenta && planningIdOf(card) === planningIdOf(other)

/** A card that is still there keeps its key: a finger may be about to drag it. */
export function renewed(cards: Card[], pedidos: PedidoPlanificadoParaPaletizado[]) {
  const left = [...cards]
  return pedidos.map(asCard).map(card => {
    const at = left.findIndex(before => isSamePedido(before, card))
    return at < 0 ? card : { ...card, key: left.splice(at, 1)[0]!.key }
  })
}

/**
 * The same for pending cards, whose order is the user's own: what is new comes last. An order line that is divided here
 * stays as it is: the ERP does not know of that yet.
 */
export function renewedInPlace(cards: Card[], pedidos: PedidoPlanificadoParaPaletizado[]) {
  const dividedIds = cards.filter(card => card.isDividedHere).map(card => card.IdLineaPedidoVenta)
  const isDivided = (pedido: PedidoPlanificadoParaPaletizado) =>
    dividedIds.includes(pedido.IdLineaPedidoVenta)
  const now = renewed(
    cards,
    pedidos.filter(pedido => !isDivided(pedido)),
  )
  const kept = cards.flatMap(card =>
    isDivided(card) ? card : (now.find(({ key }) => key === card.key) ?? []),
  )
  return [...kept, ...now.filter(card => !kept.includes(card))]
}

export const without = (cards: Card[], { key }: Card) => cards.filter(card => card.key !== key)

export function placed(cards: Card[], card: Card, position: number) {
  const others = without(cards, card)
  others.splice(position, 0, card)
  return others
}

/** The ERP knows what was taken back, unlike a part divided here. */
export const takenBack = (cards: Card[], { key }: Card) =>
  cards.map(card =>
    card.key === key
      ? { ...card, IdPartesProduccionPrevistoSalidaPuntoPaletizado: 0, isDividedHere: false }
      : card,
  )

/** The ERP joins the parts of an order line at one point, so two cards may have one id. */
export const productionOrderOf = (cards: Card[]) => [...new Set(cards.map(planningIdOf))].filter(Boolean)

export function filtered(cards: Card[], { date, customerName, reference }: PendingFilter) {
  const first = date?.Init && +dayjs(date.Init).startOf('day')
  const last = date?.End && +dayjs(date.End).endOf('day')
  const departureOf = (card: Card) => +dayjs(card.FechaSalida ?? null)
  return cards.filter(
    card =>
      (!customerName || card.NombreCliente === customerName) &&
      (!reference || card.ReferenciaPedidoVenta === reference) &&
      (!first || departureOf(card) >= first) &&
      (!last || departureOf(card) <= last),
  )
}

/** Gives `pales` of the order line a card of their own. The list may have been reloaded since `held` was on it. */
export function divided(cards: Card[], held: Card, pales: number) {
  const isSame = (card: Card) => isSamePedido(card, held)
  const whole = cards.find(({ key }) => key === held.key) ?? cards.find(isSame)
  if (!whole || pales < 1 || pales >= whole.CantidadPalet) return cards
  const rest = { ...whole, CantidadPalet: whole.CantidadPalet - pales, Dividido: true, isDividedHere: true }
  return placed(
    cards.map(card => (card === whole ? rest : card)),
    asCard({ ...rest, CantidadPalet: pales }),
    cards.findIndex(isSame) + 1,
  )
}

/** A row counts a whole part, so it says nothing of a card that has only some of the part's pallets. */
export function withCounts(cards: Card[], otherList: Card[], rows: PalesDeParte[]) {
  const ids = [...cards, ...otherList].map(parteIdOf)
  return cards.map(card => {
    const row = rows.find(({ Id }) => Id === parteIdOf(card))
    if (!row || card.Dividido || ids.indexOf(row.Id) !== ids.lastIndexOf(row.Id)) return card
    const { CantidadPalet, CantidadPalesTotalesDeLaLineaPedido } = row
    return { ...card, CantidadPalet, CantidadPalesTotalesDeLaLineaPedido }
  })
}

/** The ERP offers this operation, spelt so, on the planning that the line's own system is working on. */
export const heldPlanningId = (groups: OperacionesDeEntidad[] | null) =>
  groups?.find(({ OperacionesPersonalizadas }) =>
    OperacionesPersonalizadas?.some(({ Nombre, Orden }) => Nombre === 'Desplanificar Korvnel' && Orden === 3),
  )?.Entidad.Id
