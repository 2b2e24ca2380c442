/*
 * Reads purchase delivery notes, sales orders and location lists through stored procedures, and
 * writes quantities and delivery notes through the warehouse `post`. Each read names its
 * procedure, its parameters and a third text that differs with the type of reply expected. Reads
 * and writes are not linked here: after a write, a list already held by the caller stays as it was
 * until it is read again.
 */
import type { ConId } from '@tillora/common/entidad'
import { parametrosSP, type Respuesta, type RespuestaValidacion } from '@tillora/common/respuesta'
import type {
  ElementoRecoleccionPicking,
  ListaDeUbicaciones,
  ListaDeUbicacionesParaRecoleccion,
  PedidoARecoger,
} from '@tillora/common/warehouse/listas'
import { ApiModule, resource } from '@/js/services/api'
import type { Once } from '@/js/services/once'
import { callExecuteSPERP } from '@/js/services/procedures'

const { post } = resource(ApiModule.Warehouse)

/** Out of a barcode it is a text, with its zeros in front. */
export type IdDocumento = number | string

/**
 * The id is put into the filter as it comes: 123 gives `Ids:123`, and the scanned text `00123`
 * gives `Ids:00123`. Converting it to a number first would lose the zeros.
 */
export const callAlbaranCompra = (id: IdDocumento) =>
  callExecuteSPERP<ConId>(
    'APPTILLORA_AlbaranesCompra',
    parametrosSP({ filtro: `Ids:${id}` }),
    'Compras.AlbaranCompraJSON',
  )

export const callPedidoVenta = (id: IdDocumento) =>
  callExecuteSPERP<PedidoARecoger>(
    'APPTILLORA_PedidosVenta',
    parametrosSP({ filtro: `Ids:${id}` }),
    'Ventas.PedidoVentaJSON',
  )

export const callListaDeUbicaciones = (idDocumento: IdDocumento, tipoDocumento: number) =>
  callExecuteSPERP<ListaDeUbicaciones>(
    'APPTILLORA_ListaDeUbicaciones',
    parametrosSP({ idDocumento, tipoDocumento }),
    'Almacen.ListaDeUbicacionesJSON',
  )

/**
 * The document's key is `id` here but `idDocumento` in the call above, so the two parameter
 * objects are not interchangeable.
 */
export const callListaDeUbicacionesParaRecoleccion = (id: IdDocumento, tipoDocumento: number) =>
  callExecuteSPERP<ListaDeUbicacionesParaRecoleccion>(
    'APPTILLORA_ListaDeUbicacionesParaRecoleccion',
    parametrosSP({ id, tipoDocumento }),
    'Almacen.ListaDeUbicacionesParaRecoleccionJSON',
  )

/** A `Mensaje` that is not null means that an overstock document will be printed. */
export const callUpdateQuantityLocationList = (
  idMercanciaListaUbicaciones: number,
  idUbicacionDestino: number,
  idUbicacionPorDefecto: number,
  cantidad: number,
  numeroSerie: string | null,
) =>
  post<Once<Respuesta>>(
    '/UbicacionesCompras/ActualizarCantidadMercanciaListaUbicaciones',
    { idMercanciaListaUbicaciones, idUbicacionDestino, idUbicacionPorDefecto, cantidad, numeroSerie },
    null,
  )

/** The reply judges the elements one by one. */
export const callUpdateQuantityPickingList = (elements: ElementoRecoleccionPicking[]) =>
  post<Once<RespuestaValidacion>>('/UbicacionesVentas/ActualizarCantidades', {}, elements)

/**
 * Sends the whole list as the caller holds it, not just its id, so quantities changed on the
 * device go along.
 */
export const callGenerateSalesDeliveryNoteFromPickingList = (list: ListaDeUbicacionesParaRecoleccion) =>
  post<Respuesta>('/UbicacionesVentas/GenerarAlbaran', {}, list)
