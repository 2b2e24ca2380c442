/*
 * Reads pallets in production, finished pallets and the articles and customer behind an order,
 * through stored procedures. Pallet queries start from points, a filter or a record count; the
 * article queries start from an order line and the customer query from the order itself, so those
 * two ids must not be mixed up.
 */
import { parametrosSP } from '@tillora/common/respuesta'
import type { Articulo } from '@tillora/common/traceability/articulo'
import type { UnidadContenedora } from '@tillora/common/traceability/pale'
import type { ElementoPaleEnProduccion } from '@tillora/common/traceability/paletizado'
import type { ClienteDePedido } from '@tillora/common/traceability/pedido'
import { callExecuteSPERP } from '@/js/services/procedures'
import type { Ids } from '../resources'

/**
 * Several points can be asked for in one call, as "2,5"; their pallets then come in a single list.
 */
export const FetchActivePalletsXPalletizingPoint = (IdsPuntosPaletizado: Ids) =>
  callExecuteSPERP<ElementoPaleEnProduccion>(
    'APPTRAZABILIDAD_PalesActivosXPuntosPaletizado',
    parametrosSP({ IdsPuntosPaletizado }),
    'Trazabilidad.ElementoPaleEnProduccionJSON',
  )

/**
 * Returns full `UnidadContenedora` rows, limited by number of records and not by days.
 */
export const callUltimosArticuloNumeroSerieConfeccionados = (
  idPuntoPaletizado: number,
  numeroRegistrosMostrar: number,
) =>
  callExecuteSPERP<UnidadContenedora>(
    'APPTRAZABILIDAD_UltimosArticuloNumeroSerieConfeccionados',
    parametrosSP({ idPuntoPaletizado, numeroRegistrosMostrar }),
    'Almacen.UnidadContenedoraJSON',
  )

/** `filtro` is "numeroserie:" and the number; a pallet without stock gives no row. */
export const callArticulosNumerosSerie = (filtro: string, idsGrupoEmpresarial: Ids = '') =>
  callExecuteSPERP<UnidadContenedora>(
    'APPTRAZABILIDAD_ArticulosNumerosSerie',
    parametrosSP({ filtro, idsGrupoEmpresarial }),
    'Almacen.UnidadContenedoraJSON',
  )

/**
 * The name reads like a yes or no question, but the reply is typed as article rows, so the caller
 * has to judge by the rows and not by a boolean.
 */
export const callArticuloTieneFamiliaGenericaSinFormulacion = (Id_LineaPedidoVenta: number) =>
  callExecuteSPERP<Articulo>(
    'APPTrazabilidad_ArticuloTieneFamiliaGenericaSinFormulacion',
    parametrosSP({ Id_LineaPedidoVenta }),
    'Comun.ArticuloJSON',
  )

/** The varieties that were dumped for the order line. */
export const callListaArticulosPrevistosFamiliaGenericaPedido = (Id_LineaPedidoVenta: number) =>
  callExecuteSPERP<Articulo>(
    'APPTrazabilidad_ListaArticulosPrevistosFamiliaGenericaPedido',
    parametrosSP({ Id_LineaPedidoVenta }),
    'Comun.ArticuloJSON',
  )

/**
 * The key is written out with its leading @, unlike the others here. This parameter can therefore
 * be renamed without changing the request, but the key cannot.
 */
export const callLeerClienteXPedidoVenta = (idPedido: number) =>
  callExecuteSPERP<ClienteDePedido>(
    'APPTillora_LeerClienteXPedidoVenta',
    parametrosSP({ '@IdPedido': idPedido }),
    'Comun.ClienteJSON',
  )
