import type { EntornoDeTrabajo } from '@tillora/common/entorno'
import {
  EstadoListin,
  type ArticuloSubasta,
  type CausaSinVender,
  type ClienteSubasta,
  type Corredor,
  type ListinVenta,
  type ListinVentaLineaCustom,
  type ListinVentaRequest,
} from '@tillora/common/sales/subasta'
import type { Sujeto } from '@tillora/common/sujetos'
import type { LineaPedidoVenta } from '@tillora/common/traceability/pedido'

import { t } from '@/js/i18n'
import { joinNames } from '@/js/utils/joinNames'
import { numberOf, rowsOf } from './lineas'

/** What the general tab edits. */
export interface Head {
  Article: ArticuloSubasta | null
  Client: ClienteSubasta | null
  Price: number
  Broker: Corredor | null
  Authorized: Sujeto | null
  Cause: CausaSinVender | null
  Cut: string
}

/** What one save changes. All else goes out as it was last stored. */
export interface ListinChange {
  head?: Head
  row?: ListinVentaLineaCustom
  idPartidaRemoved?: number
  observations?: string
  orderLine?: LineaPedidoVenta | null
}

export const headOf = (listin: ListinVenta | null): Head => ({
  Article: listin?.Articulo ?? null,
  Client: listin?.Cliente ?? null,
  Price: listin?.Precio ?? 0,
  Broker: listin?.Corredor ?? null,
  Authorized: listin?.Autorizado ?? null,
  Cause: listin?.CausaSinVender?.Id ? listin.CausaSinVender : null,
  Cut: listin?.Corte ?? '',
})

const identityOf = (value: Head[keyof Head]) => (typeof value === 'object' ? value?.Id : value)

export const differingFields = (a: Head, b: Head) =>
  (Object.keys(a) as (keyof Head)[]).filter(field => identityOf(a[field]) !== identityOf(b[field]))

/** No two listings of a sale and seller have all of these in common. */
export const isSameListin = (a: Head, b: Head) =>
  !differingFields(a, b).some(field => ['Article', 'Client', 'Price', 'Cut'].includes(field))

/** Broker and authorised person come with the customer, and what is unsold has none of them, and no price. */
const BUYER = ['Client', 'Broker', 'Authorized'] as const
const SALE = [...BUYER, 'Price', 'Cause'] as const

/** The stored values, but for those that the clerk has changed since `sent` went out, with what belongs to them. */
export function mergeHead(onScreen: Head, sent: Head, stored: Head): Head {
  const changed = differingFields(onScreen, sent)
  const together: readonly (keyof Head)[] = !onScreen.Cause === !stored.Cause ? BUYER : SALE
  const taken = changed.some(field => together.includes(field)) ? [...changed, ...together] : changed
  return { ...stored, ...Object.fromEntries(taken.map(field => [field, onScreen[field]])) }
}

export const FIELD_NAMES = {
  Article: 'common.article',
  Client: 'common.customer',
  Broker: 'common.broker',
  Authorized: 'common.broker',
  Price: 'common.price',
  Cause: 'common.cause',
  Cut: 'alhondiga.auctions.labels.generalOperations.cutTitle',
}

export function shownValue(value: Head[keyof Head]) {
  if (!value || typeof value !== 'object') return value ?? ''
  if ('NombreAuxiliar' in value) return value.NombreAuxiliar
  return 'NombreSujeto' in value ? value.NombreSujeto : 'Nombre' in value ? value.Nombre : value.Id
}

/** What another copy of the listing has where the clerk has changed it. The same change made there too is none. */
export const headChangedHere = (entered: Head, before: Head) => (listin: ListinVenta) => {
  const there = headOf(listin)
  return Object.fromEntries(
    differingFields(entered, before).map(field => {
      const isSame = identityOf(there[field]) === identityOf(entered[field])
      return [t(FIELD_NAMES[field]), shownValue((isSame ? before : there)[field])]
    }),
  )
}

export function missingFields(head: Head, needsBroker: boolean) {
  const ofSale = needsBroker ? (['Client', 'Broker', 'Price'] as const) : (['Client', 'Price'] as const)
  return (['Article', ...(head.Cause ? [] : ofSale)] as const).filter(field => !head[field])
}

export function requestOf(
  stored: ListinVenta | null,
  change: ListinChange,
  { Venta, Vendedor }: EntornoDeTrabajo,
  hasToCheckAuthorized: boolean,
): ListinVentaRequest {
  const { head = headOf(stored), row, idPartidaRemoved = row?.Partida.Id } = change
  const { observations = stored?.Observaciones ?? '' } = change
  // An order belongs to its customer.
  const kept = head.Client?.Id === stored?.Cliente?.Id ? stored?.LineaPedidoVenta : null
  const { orderLine = kept ?? null } = change
  const otherLineas = (stored?.Lineas ?? []).filter(({ Partida }) => Partida.Id !== idPartidaRemoved)
  return {
    Id: stored?.Id ?? 0,
    Venta,
    Vendedor,
    // Blocks are judged when something is chosen, not at each save.
    Articulo: { ...head.Article!, Bloqueos: [] },
    Cliente: head.Client && { ...head.Client, Bloqueos: [], BloqueosPorProceso: [] },
    Precio: head.Price / 100,
    Corte: head.Cut,
    EstadoListin: EstadoListin.Abierto,
    Observaciones: observations,
    CausaSinVender: { Id: head.Cause?.Id ?? 0 },
    Lineas: [
      ...(row ? [{ ...row, Id: 0, Estado: 0 }] : []),
      ...otherLineas.map(linea => ({ ...linea, Estado: 1 })),
    ],
    Corredor: head.Broker,
    LineaPedidoVenta: hasToCheckAuthorized ? orderLine : null,
    Autorizado: hasToCheckAuthorized ? head.Authorized : null,
  }
}

export const sortByArticleAndPrice = (listines: ListinVenta[]) =>
  listines.toSorted((a, b) => a.Articulo.Id - b.Articulo.Id || a.Precio - b.Precio)

export const titleOf = (listin: ListinVenta) => `${t('alhondiga.auctions.labels.listin')} ${numberOf(listin)}`

export const clienteText = (cliente?: ClienteSubasta | null) =>
  cliente ? `${cliente.Codigo?.slice(-6) ?? ''}-${cliente.Nombre}` : ''

export const buyerText = ({ Cliente, CausaSinVender }: ListinVenta) =>
  clienteText(Cliente) || CausaSinVender?.Nombre || '_'

/** "LV/101 · 93001-Bernal, S.L." */
export const nameOf = (listin: ListinVenta) => joinNames(numberOf(listin), buyerText(listin))

/** The clerk types only the number of a customer's code. */
export const fullClienteCode = (typed: string, prefix: string | null, length: number | null) =>
  typed && prefix ? prefix + typed.padStart((length ?? 0) - prefix.length, '0') : typed

/** To whom goods go, and at what price. */
export const termsOf = (listin: ListinVenta) => ({
  [t('common.customer')]: buyerText(listin),
  [t('common.price')]: listin.Precio,
})

/** What is lost with a listing. */
export const contentOf = (listin: ListinVenta) => ({
  [t('common.batches')]: rowsOf(listin.Lineas)
    .map(({ Partida, BultosVendidos }) => `${numberOf(Partida)} (${BultosVendidos})`)
    .sort()
    .join(', '),
  [t('common.observations')]: listin.Observaciones,
  ...termsOf(listin),
})

export const ListClosureTypes = Object.freeze({ Current: 0, Customer: 1, Article: 2, All: 3 })
export type ListClosureType = (typeof ListClosureTypes)[keyof typeof ListClosureTypes]

/** A listing without lines stays open. */
export function listinesToClose(choice: ListClosureType, shown: ListinVenta, open: ListinVenta[]) {
  const isMeant = ({ Id, Cliente, Articulo }: ListinVenta) =>
    ({
      [ListClosureTypes.Current]: Id === shown.Id,
      [ListClosureTypes.Customer]: !!Cliente && Cliente.Id === shown.Cliente?.Id,
      [ListClosureTypes.Article]: Articulo.Id === shown.Articulo.Id,
      [ListClosureTypes.All]: true,
    })[choice]
  return open.filter(listin => listin.Lineas?.length && isMeant(listin))
}
