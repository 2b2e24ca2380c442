/*
 * Builds the search settings with which a new order line's order, packing, container, pallet and
 * formulation are looked up. Each source turns the typed text into a filter and narrows it by the
 * listing, by the group or company, or by both. The customer and container are worked out once per
 * call, while the group and company are read anew at each search.
 */
import type { Formulacion, ListinVenta } from '@tillora/common/sales/subasta'
import type { Articulo } from '@tillora/common/traceability/articulo'
import type { Confeccion } from '@tillora/common/traceability/envasado'
import type { PedidoVenta } from '@tillora/common/traceability/pedido'
import { filtroOf, type SearchKind } from '@/components/common/search/searchKind'
import { envaseKind, tipoPaleKind } from '@/components/common/search/sharedKinds'
import { t } from '@/js/i18n'
import {
  callBusquedaArticuloEnvase,
  callBusquedaArticuloPalet,
  callBusquedaConfeccionCliente,
  callBusquedaFormulacion,
  callBusquedaPedidoEnFirme,
} from '@/js/services/auctions/orderLineLookups'
import { idEmpresa, idGrupo } from '@/js/stores/entorno'
import { idEnvaseOf } from '../rules/lineas'

interface OrderLineKinds {
  pedido: SearchKind<PedidoVenta>
  confeccion: SearchKind<Confeccion>
  envase: SearchKind<Articulo>
  palet: SearchKind<Articulo>
  formulacion: SearchKind<Formulacion>
}

export function orderLineKinds(listin?: ListinVenta): OrderLineKinds {
  const idCliente = listin?.Cliente?.Id ?? 0
  // The container of the listing's first batch, which narrows both packings and formulations. With
  // no listing or no lines it is 0, and the searches run with that 0.
  const idEnvase = idEnvaseOf(listin)
  return {
    pedido: {
      title: t('alhondiga.auctions.labels.salesOrderLineOrder'),
      placeholder: t('alhondiga.auctions.labels.salesOrderNewLine.newOrder'),
      source: text => callBusquedaPedidoEnFirme(filtroOf(text), listin?.Centro?.Id ?? 0, idCliente),
      shown: ['Serie', 'Numero'],
      separators: ['/'],
      row: [['Serie', 'Numero'], 'Referencia'],
    },
    confeccion: {
      title: t('common.assembly'),
      source: text =>
        callBusquedaConfeccionCliente(
          filtroOf(text),
          idGrupo(),
          idCliente,
          listin?.Articulo.Id ?? 0,
          idEnvase,
        ),
    },
    envase: {
      ...envaseKind(),
      // Stands after the spread, so that this search replaces any that the shared kind brings; the
      // same goes for the pallet.
      source: text => callBusquedaArticuloEnvase(filtroOf(text), idGrupo(), idEmpresa()),
    },
    palet: {
      ...tipoPaleKind(),
      source: text => callBusquedaArticuloPalet(filtroOf(text), idGrupo(), idEmpresa()),
    },
    formulacion: {
      title: t('alhondiga.auctions.labels.salesOrderNewLine.formulation'),
      source: text => callBusquedaFormulacion(filtroOf(text), idEmpresa(), idEnvase),
    },
  }
}
