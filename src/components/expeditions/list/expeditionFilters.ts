/*
 * Turns the filters chosen on the list page into the ERP's request and into the short text that
 * tells the user what was searched. Both read the same filter record, but the nationality differs:
 * the request takes the coded value made by nacionalidadOf, while the summary takes the choice
 * itself.
 */
import type { FiltroExpediciones } from '@tillora/common/sales/expedicion'
import { t, withColon } from '@/js/i18n'
import type { ExpeditionFilters } from '@/js/stores/expeditions'
import { numberOf } from '../ordenCarga'

export const TODOS = 'TODOS'
export const NACIONALIDADES = ['NACIONAL', 'EXTRANJERA']

export function nacionalidadOf(choice: string, pais: string | null | undefined) {
  // Without a home country the choice cannot be expressed, so it does not filter at all.
  if (!pais || choice === TODOS) return ''
  // With home country "ES", NACIONAL gives "ES" and any other choice gives "-ES".
  return choice === 'NACIONAL' ? pais : `-${pais}`
}

/**
 * The request takes lists, so a filter that is not set becomes an empty one.
 */
const listOf = <Value>(value: Value | null | undefined) => (value ? [value] : [])

/** A chosen loading order is looked for on any day. */
export const requestOf = (filters: ExpeditionFilters, day: string): FiltroExpediciones => ({
  FechaDesde: filters.Orden ? '' : `${day} 00:00:00`,
  FechaHasta: filters.Orden ? '' : `${day} 23:59:59`,
  Cliente: listOf(filters.Cliente),
  PedidoVenta: listOf(filters.Pedido?.LineaPedidoVenta?.PedidoVenta),
  Articulo: listOf(filters.Articulo),
  Matricula: listOf(filters.Matricula?.Matricula),
  Expedicion: listOf(filters.Orden),
  Almacen: listOf(filters.Almacen),
  Transportista: listOf(filters.Transportista),
  Nacionalidad: filters.Nacionalidad,
})

/** "OC/121" or "121". */
export function expedicionOf(typed: string) {
  const [first = '', Numero] = typed.split('/')
  // Only a missing slash makes the text a bare number; "OC/" gives the series OC with an empty
  // number.
  return Numero === undefined ? { Numero: first } : { Serie: first, Numero }
}

export function summaryOf(filters: ExpeditionFilters, nationality: string) {
  const pedido = filters.Pedido?.LineaPedidoVenta?.PedidoVenta
  const parts = [
    [t('common.customer'), filters.Cliente?.Nombre],
    [t('common.salesOrderShort'), pedido && numberOf(pedido)],
    [t('common.article'), filters.Articulo?.Nombre],
    [t('common.registration'), filters.Matricula?.Matricula],
    [t('commercialization.common.loadingOrder'), filters.Orden?.Numero],
    [t('common.originWarehouse'), filters.Almacen?.Nombre],
    [t('common.carrier'), filters.Transportista?.Sujeto.NombreSujeto],
    [t('common.nationality'), nationality !== TODOS && nationality],
  ]
  return parts.flatMap(([name, value]) => (value ? `${withColon(name)} ${value}` : []))
}
