/*
 * Describes the searches used for sales orders: for each kind of record its texts, the call that
 * finds it and the fields to show. The kinds are built by functions, so translations and the
 * seller filter are read when a kind is asked for and not when the module loads. Several start
 * from a shared kind and replace parts of it, where the later entry wins. Inside a `source`, the
 * surroundings are read at each search.
 */
import { TipoArticulo } from '@tillora/common/enums'
import type { LoteDeLinea } from '@tillora/common/sales/pedidoVenta'
import type { Cliente } from '@tillora/common/sujetos'
import type { Articulo } from '@tillora/common/traceability/articulo'
import type { Confeccion } from '@tillora/common/traceability/envasado'
import type { LineaPedidoVenta } from '@tillora/common/traceability/pedido'
import { useParamRef } from '@tillora/params'
import { filtroOf, type SearchKind } from '@/components/common/search/searchKind'
import { clienteKind, envaseKind, productoKind, tipoPaleKind } from '@/components/common/search/sharedKinds'
import { t, withColon } from '@/js/i18n'
import {
  callConfeccionXIdClienteXIdEmpresa,
  callLineasPedidoVentaAPPPedidos,
  callLoteLineaXIdGrupoEmpresarial,
} from '@/js/services/salesOrders/lookups'
import { callArticulosXTipoArticulo } from '@/js/services/traceability/procedimientos/maestros'
import { entorno, idEmpresa, idGrupo } from '@/js/stores/entorno'
import { monthsFromToday } from './search/pedidoFilters'

/** 0: the orders and customers of all sellers. */
export const sellerSubjectId = () =>
  (useParamRef('FiltrarPedidosVentaVendedorAPP').value && entorno()?.Usuario?.Sujeto?.Id) || 0

/**
 * `as const` keeps the two names as literal types, which lets them serve as field names of the
 * different records.
 */
export const NAME_AND_CODE = ['Nombre', 'Codigo'] as const

/**
 * The seller filter is settled when the kind is built: with the parameter on, it is the Id of the
 * user's own subject. Without such a subject it falls back to 0, which means all sellers.
 */
export const clienteDeVendedorKind = (): SearchKind<Cliente> => ({
  ...clienteKind(sellerSubjectId()),
  placeholder: t('searchEntity.client.placeholder.searchByClient'),
  shown: ['Nombre'],
  row: NAME_AND_CODE,
})

/** An order is found by one of its lines. */
export const lineaDePedidoKind = (): SearchKind<LineaPedidoVenta> => ({
  title: t('searchEntity.order.title.searchByOrder'),
  placeholder: t('searchEntity.order.placeholder.searchByOrder'),
  searching: t('searchEntity.order.searchText'),
  cancelled: t('searchEntity.order.searchCancellationText'),
  notFound: t('searchEntity.order.searchNotFoundText'),
  // The text is sent as an Id, so 4711 becomes `Id:4711`. The call is limited to the span from one
  // month before today to one month after.
  source: text => callLineasPedidoVentaAPPPedidos(`Id:${text}`, monthsFromToday(-1), monthsFromToday(1)),
  shown: ['PedidoVenta.Serie', 'PedidoVenta.Numero', 'Orden'],
  row: [
    ['PedidoVenta.Serie', 'PedidoVenta.Numero', 'Orden'],
    'Orden',
    'InfoProducto.Nombre',
    'InfoEnvase.Nombre',
    'InfoPale.Nombre',
  ],
  labels: [t('common.order'), t('common.product'), t('common.package'), t('common.pallet')].map(withColon),
})

/**
 * Holds just the parts that differ by type of article. It is meant to be spread over a shared
 * kind, which brings the remaining texts.
 */
const ofTipo = (tipo: TipoArticulo): SearchKind<Articulo> => ({
  // The type goes out as a string. The company may be undefined while there are no surroundings.
  source: text => callArticulosXTipoArticulo(filtroOf(text), `${tipo}`, entorno()?.Empresa?.Id),
  shown: NAME_AND_CODE,
})

/**
 * The order of the spreads matters: `ofTipo` has to follow the shared kind to replace its `source`
 * and `shown`, and the texts come last. `satisfies` checks each entry and still keeps the three
 * keys known to callers, which a plain annotation as Record would lose.
 */
export const articuloKinds = () =>
  ({
    producto: {
      ...productoKind(),
      ...ofTipo(TipoArticulo.Producto),
      placeholder: t('searchEntity.product.placeholder.searchByProduct'),
    },
    envase: {
      ...envaseKind(),
      ...ofTipo(TipoArticulo.Envase),
      placeholder: t('searchEntity.container.placeholder.searchByContainer'),
    },
    pale: {
      ...tipoPaleKind(),
      ...ofTipo(TipoArticulo.Palet),
      title: t('searchEntity.palletType.title.palletType'),
      placeholder: t('searchEntity.palletType.placeholder.searchByPalletType'),
    },
  }) satisfies Record<string, SearchKind<Articulo>>

/**
 * Customer and article are fixed when the kind is built, so another customer or product needs a
 * new kind. The customer may be an empty string, which is passed on as it is. The four labels name
 * the last four fields of `row`; the packaging's own name has none.
 */
export const confeccionKind = (idCliente: number | '', idArticulo: number): SearchKind<Confeccion> => ({
  title: t('common.assembly'),
  placeholder: t('searchEntity.assembly.placeholder.searchByAssembly'),
  searching: t('searchEntity.assembly.searchText'),
  cancelled: t('searchEntity.assembly.searchCancellationText'),
  notFound: t('searchEntity.assembly.searchNotFoundText'),
  // Unlike the customer and the article, the company is read anew at each search.
  source: text => callConfeccionXIdClienteXIdEmpresa(filtroOf(text), idCliente, idArticulo, idEmpresa()),
  shown: NAME_AND_CODE,
  row: ['Nombre', 'Producto.Nombre', 'Envase.Nombre', 'Palet.Nombre', 'EnvasesPorPalet'],
  labels: [t('common.product'), t('common.package'), t('common.pallet'), t('common.packagesSlashPallet')].map(
    withColon,
  ),
})

export const loteKind = (): SearchKind<LoteDeLinea> => ({
  title: t('common.lot'),
  placeholder: t('searchEntity.lot.placeholder.searchByLot'),
  searching: t('searchEntity.lot.searchText'),
  cancelled: t('searchEntity.lot.searchCancellationText'),
  notFound: t('searchEntity.lot.searchNotFoundText'),
  // Lots are looked up by enterprise group, where packagings are looked up by company.
  source: text => callLoteLineaXIdGrupoEmpresarial(filtroOf(text), idGrupo()),
  shown: ['Codigo'],
  options: { keepFieldValue: true },
})
