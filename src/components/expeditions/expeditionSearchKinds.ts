/*
 * Describes to the common search what can be looked up for an expedition: sales order lines,
 * loading orders and docks. Each kind is built by a function, so its texts are translated when a
 * search is set up and not when the module loads. The order lines also leave a trace in a map
 * shared by the whole module, from which they can later be asked for again with the filter that
 * found them.
 */
import type { ConId } from '@tillora/common/entidad'
import type { LineaPedidoDisponible, MuelleCarga, OrdenCarga } from '@tillora/common/sales/expedicion'
import type { SearchKind } from '@/components/common/search/searchKind'
import { t, withColon } from '@/js/i18n'
import { asListOrNone } from '@/js/services/asListOrNone'
import { callGetExpeditions } from '@/js/services/expeditions/loadingOrders'
import {
  callGetDock,
  callSalesOrderLinesAvailableForExpedition,
  GetDockByCode,
} from '@/js/services/expeditions/lookups'
import { expedicionOf } from './list/expeditionFilters'
import { centro } from './ordenCarga'

/** For the ERP's look-ups, which give their whole list without a filter. */
export const lookupSource = <Row>(call: (filtro?: string) => Promise<Row[]>) => ({
  // Calls without arguments, so that nothing the search may pass to `list` is taken for a filter.
  list: () => call(),
  byText: call,
})

const PEDIDO_Y_LINEA = [
  'LineaPedidoVenta.PedidoVenta.Serie',
  'LineaPedidoVenta.PedidoVenta.Numero',
  'LineaPedidoVenta.Orden',
] as const

/** By order line, the filter that has listed it last. What another one would find, only the ERP knows. */
const filters = new Map<number, string | undefined>()

async function fetchDisponibles(filtro?: string) {
  const found = await callSalesOrderLinesAvailableForExpedition(filtro)
  // A line found by two searches keeps the later filter; undefined stands for the unfiltered list.
  for (const { LineaPedidoVenta } of found) filters.set(LineaPedidoVenta.Id, filtro)
  return found
}

/** As the ERP lists these order lines now. One that it no longer lists is missing. */
export async function fetchDisponiblesAgain(lineas: ConId[]) {
  // Ten lines found by one filter cost one request. A line that was never listed gives undefined
  // and so asks for the whole list.
  const asked = new Set(lineas.map(({ Id }) => filters.get(Id)))
  const ask = (filtro?: string) => asListOrNone(callSalesOrderLinesAvailableForExpedition(filtro))
  // The answers are joined as they come, so a line that matches two of the filters is in the
  // result twice.
  return (await Promise.all([...asked].map(ask))).flat()
}

/**
 * The five labels belong to the row's entries after the first, in the same order, so a change to
 * one list needs the same change in the other.
 */
export const lineaPedidoKind = (): SearchKind<LineaPedidoDisponible> => ({
  title: t('searchEntity.salesOrderLine.title.salesOrderLine'),
  placeholder: t('searchEntity.salesOrderLine.placeholder.searchALine'),
  searching: t('searchEntity.salesOrderLine.searchText'),
  cancelled: t('searchEntity.salesOrderLine.searchCancellationText'),
  notFound: t('searchEntity.salesOrderLine.searchNotFoundText'),
  source: lookupSource(fetchDisponibles),
  shown: PEDIDO_Y_LINEA,
  separators: ['/', '-'],
  row: [
    PEDIDO_Y_LINEA,
    'LineaPedidoVenta.PedidoVenta.Cliente.Nombre',
    'LineaPedidoVenta.InfoProducto.Nombre',
    'LineaPedidoVenta.PedidoVenta.FechaSalida',
    'LineaPedidoVenta.PedidoVenta.Referencia',
    'LineaPedidoVenta.PedidoVenta.NombreTransportista',
  ],
  labels: [
    'common.customer',
    'common.product',
    'common.departureDateShort',
    'common.reference',
    'common.carrierName',
  ].map(key => withColon(t(key))),
})

export const ordenCargaKind = (): SearchKind<OrdenCarga> => ({
  title: t('commercialization.common.loadingOrder'),
  placeholder: t('commercialization.common.seriesAndNumber'),
  source: {
    // The centre is read at each request, so a kind that was built earlier still searches the
    // current one.
    list: () => callGetExpeditions({ Centro: centro() }),
    byText: typed => callGetExpeditions({ Expedicion: expedicionOf(typed), Centro: centro() }),
  },
  shown: ['Serie', 'Numero'],
  separators: ['/'],
  row: [['Serie', 'Numero'], 'Matricula'],
})

export const muelleKind = (): SearchKind<MuelleCarga> => ({
  title: t('commercialization.common.loadingDock'),
  source: { list: callGetDock, byText: GetDockByCode },
})
