import { findRecord } from '@tillora/common/entidad'
import type { CabeceraPedidoVenta, LineaPedidoVenta, PedidoVenta } from '@tillora/common/sales/pedidoVenta'
import { t } from '@/js/i18n'
import { formatDate } from '@/js/utils/date'
import { deepToRaw } from '@/js/utils/deepToRaw'
import { formatNumber } from '@/js/utils/number'
import { asNewLineas, keyOf, kindOf, productNamesOf } from '../lines/lineas'

export const subjectOf = (idPedido: number) => `pedidoVenta:${idPedido || 'new'}` as const

/** A copy has the number of its original until it is saved. Without an order in hand there is no title. */
export const titleOf = (pedido: PedidoVenta | null) =>
  pedido?.Id
    ? `${pedido.Serie} / ${pedido.Numero}`
    : pedido
      ? t('commercialization.common.newSalesOrder')
      : ''

const isUnsaved = ({ Id, LineaEditada }: LineaPedidoVenta) => !Id || LineaEditada

export const newPedido = (cabecera: CabeceraPedidoVenta): PedidoVenta => ({
  ...cabecera,
  Observaciones: null,
  Serie: '',
  Numero: '',
  Id: 0,
  lineasPedidoVenta: [],
  NombreTransportista: '',
})

export const copyOf = (pedido: PedidoVenta): PedidoVenta => ({
  ...deepToRaw(pedido),
  Id: 0,
  lineasPedidoVenta: asNewLineas(pedido.lineasPedidoVenta, 0),
})

/** The same for a value that has been chosen anew. A lot that the ERP does not know yet has no `Id`. */
function contentOf(value: unknown) {
  const record = Object(value)
  return JSON.stringify('Texto' in record ? (record.Texto ?? '') : record.Id || (value ?? ''))
}

/** Those in which `now` differs from `before`. */
export const changedFields = <Pedido extends object>(before: Partial<Pedido>, now: Pedido) =>
  Object.fromEntries(
    Object.entries(now).filter(
      ([field, value]) => contentOf(value) !== contentOf(before[field as keyof Pedido]),
    ),
  ) as Partial<Pedido>

/**
 * The ERP's order, with everything that has been entered on the device and not saved yet. Of a line that was changed
 * here only those fields count in which it differs from the one `before`.
 */
export function withLocalWork(
  fromErp: PedidoVenta,
  local: PedidoVenta,
  changes: Partial<PedidoVenta>,
  before: PedidoVenta | null,
): PedidoVenta {
  const saved = fromErp.lineasPedidoVenta.map(linea => {
    const here = findRecord(local.lineasPedidoVenta, linea)
    if (!here?.LineaEditada) return { ...linea, LineaReserva: here?.LineaReserva }
    const lineaBefore = findRecord(before?.lineasPedidoVenta, linea)
    if (!lineaBefore) return here
    const { LineaReserva } = here
    return { ...linea, ...changedFields(lineaBefore, here), LineaEditada: true, LineaReserva }
  })
  // They keep their numbers, by which they are known again once they are saved.
  const unsaved = local.lineasPedidoVenta.filter(({ Id }) => !Id)
  return deepToRaw({ ...fromErp, ...changes, lineasPedidoVenta: [...saved, ...unsaved] })
}

/** In a few words. */
export const textOf = (linea: LineaPedidoVenta) =>
  kindOf(linea) === 'text'
    ? t('common.text')
    : `${formatNumber(linea.CantidadPales)} × ${productNamesOf(linea).join(' + ')}`

/** By `IdTemporal`, the ids that the ERP has given to the new lines of `sent`. Undefined unless it has them all. */
export function newIdsOf(sent: PedidoVenta, fromErp: PedidoVenta) {
  const contentOf = ({ TextoLinea, Articulo, CantidadPales }: LineaPedidoVenta) =>
    TextoLinea ?? `${Articulo?.Id} ${CantidadPales}`
  const free = fromErp.lineasPedidoVenta.filter(linea => !findRecord(sent.lineasPedidoVenta, linea))
  const ids = new Map<LineaPedidoVenta['IdTemporal'], number>()
  for (const linea of sent.lineasPedidoVenta.filter(({ Id }) => !Id)) {
    const at = free.findIndex(other => contentOf(other) === contentOf(linea))
    if (at < 0) return
    ids.set(linea.IdTemporal, free.splice(at, 1)[0]!.Id)
  }
  return ids
}

const lineContentOf = (linea?: LineaPedidoVenta) =>
  linea && JSON.stringify({ ...linea, IdTemporal: undefined, LineaReserva: undefined })

/** What has been changed and entered since the order went out as `sent`. */
export function changesSince(sent: PedidoVenta, pedido: PedidoVenta, changes: Partial<PedidoVenta>) {
  const { lineasPedidoVenta, ...cabecera } = pedido
  const since: Partial<PedidoVenta> = changedFields(sent, pedido.Id ? changes : cabecera)
  const lineas = lineasPedidoVenta.filter(linea => {
    const asSent = sent.lineasPedidoVenta.find(other => keyOf(other) === keyOf(linea))
    return lineContentOf(linea) !== lineContentOf(asSent)
  })
  return { changes: since, lineas, isAny: lineas.length > 0 || Object.keys(since).length > 0 }
}

/** The order in hand as it goes on, once the ERP has it as it was `sent`. */
export function afterSave(
  sent: PedidoVenta,
  fromErp: PedidoVenta,
  pedido: PedidoVenta,
  earlier: Partial<PedidoVenta>,
) {
  const { changes, lineas } = changesSince(sent, pedido, earlier)
  const ids = newIdsOf(sent, fromErp)
  const lineasPedidoVenta = lineas.map(linea => {
    const Id = linea.Id || (ids?.get(linea.IdTemporal) ?? 0)
    return { ...linea, Id, LineaEditada: !!Id }
  })
  return { pedido: withLocalWork(fromErp, { ...pedido, lineasPedidoVenta }, changes, sent), changes }
}

const FIELD_NAMES: { [Field in keyof PedidoVenta]?: string } = {
  FechaEntrega: 'common.deliveryDate',
  FechaSalida: 'common.departureDate',
  Referencia: 'common.reference',
  Cliente: 'common.customer',
  DireccionEnvio: 'common.address',
  Observaciones: 'common.observations',
  NombreTransportista: 'common.carrier',
}

function shownValue(value: unknown) {
  const { Nombre, Texto } = Object(value)
  const text = `${Nombre ?? Texto ?? value ?? ''}`
  return /^\d{4}-\d\d-\d\dT/.test(text) ? formatDate(text, 'DD/MM/YYYY HH:mm') : text
}

function shownLinea(linea: LineaPedidoVenta | null) {
  if (!linea || linea.TextoLinea != null) return linea?.TextoLinea
  const envases = `${formatNumber(linea.EnvasesPorPalet)} × ${linea.InfoEnvase?.Nombre ?? ''}`
  return [textOf(linea), envases, formatNumber(linea.Precio, 6, 2)].join(' · ')
}

/** What has been changed here, by its name, in another copy of the order. The same change made there too is none. */
export function changedHere(pedido: PedidoVenta, changes: Partial<PedidoVenta>, shown: PedidoVenta) {
  type ValueIn = (copy: PedidoVenta) => string | undefined
  const fields = Object.keys(changes).map((field): [string, ValueIn] => [
    t(FIELD_NAMES[field as keyof PedidoVenta] ?? 'common.order'),
    copy => shownValue(copy[field as keyof PedidoVenta]),
  ])
  const lineas = pedido.lineasPedidoVenta.flatMap((linea, at): [string, ValueIn][] =>
    linea.Id && linea.LineaEditada
      ? [
          [
            `${t('commercialization.common.newSalesOrderLine')} ${at + 1}`,
            copy => shownLinea(findRecord(copy.lineasPedidoVenta, linea)),
          ],
        ]
      : [],
  )
  return (order: PedidoVenta) =>
    Object.fromEntries(
      [...fields, ...lineas].map(([name, valueIn]) => [
        name,
        valueIn(valueIn(order) === valueIn(pedido) ? shown : order),
      ]),
    )
}

/** For the question about an order without an answer. */
export const summaryOf = (pedido: PedidoVenta) =>
  [
    titleOf(pedido),
    pedido.Cliente.Nombre,
    pedido.Referencia,
    pedido.lineasPedidoVenta.filter(isUnsaved).map(textOf).join(', '),
  ]
    .filter(Boolean)
    .join(' · ')

/** What may have been forgotten, for a question before the save. */
export function lackOf({ lineasPedidoVenta }: PedidoVenta) {
  if (!lineasPedidoVenta.length) return t('commercialization.incomplete.noLines')
  const empty = lineasPedidoVenta.filter(
    linea => isUnsaved(linea) && kindOf(linea) !== 'text' && !linea.CantidadPales,
  )
  return empty.length && t('commercialization.incomplete.noPallets', { lines: empty.map(textOf).join(', ') })
}

const withoutReservas = (pedido: PedidoVenta) =>
  JSON.stringify(pedido, (key, value) =>
    key === 'LineaReserva' || key === 'LineasReserva' ? undefined : value,
  )

/** Until the snapshot is taken, the marks that changes leave tell. */
export const hasUnsavedChanges = (
  pedido: PedidoVenta,
  snapshot: PedidoVenta | null,
  changes: Partial<PedidoVenta>,
) =>
  Object.keys(changes).length > 0 ||
  pedido.lineasPedidoVenta.some(isUnsaved) ||
  (!!snapshot && withoutReservas(snapshot) !== withoutReservas(pedido))
