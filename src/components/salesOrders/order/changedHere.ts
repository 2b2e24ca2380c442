import { findRecord } from '@tillora/common/entidad'
import type { LineaPedidoVenta, PedidoVenta } from '@tillora/common/sales/pedidoVenta'
import { t } from '@/js/i18n'
import { formatDate } from '@/js/utils/date'
import { formatNumber } from '@/js/utils/number'
import { textOf } from './pedido'
import type { PedidoInHand } from './pedidoInHand'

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

/** How that which was changed here reads in one copy of the order, by its names on the screen. */
function changedIn(copy: PedidoVenta, { actualOrder, orderChanges }: PedidoInHand) {
  const texts: Record<string, string | undefined> = {}
  for (const field of Object.keys(orderChanges) as (keyof PedidoVenta)[])
    texts[t(FIELD_NAMES[field] ?? 'common.order')] = shownValue(copy[field])
  actualOrder.lineasPedidoVenta.forEach((linea, at) => {
    const name = `${t('commercialization.common.newSalesOrderLine')} ${at + 1}`
    if (linea.Id && linea.LineaEditada) texts[name] = shownLinea(findRecord(copy.lineasPedidoVenta, linea))
  })
  return texts
}

/** What has been changed here, as another copy of the order has it. The same change made there too is none. */
export function changedHere(hand: PedidoInHand, shown: PedidoVenta) {
  const here = changedIn(hand.actualOrder, hand)
  const before = changedIn(shown, hand)
  return (order: PedidoVenta) =>
    Object.fromEntries(
      Object.entries(changedIn(order, hand)).map(([name, text]) => [
        name,
        text === here[name] ? before[name] : text,
      ]),
    )
}
