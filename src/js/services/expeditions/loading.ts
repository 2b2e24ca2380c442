/*
 * Puts pallets on a loading order and changes those that are on it. Loading sends a list of
 * pallets in one request and gets one `PalesCargados` reply for them together, while state and
 * temperature change for a single serial number. Calls that have nothing but ids and values to
 * send pass a null body.
 */
import type { Respuesta, RespuestaValidacion } from '@tillora/common/respuesta'
import type { EstadoPaleParaCarga, PaleACargar, PalesCargados } from '@tillora/common/sales/expedicion'
import { get, post } from './resource'

/**
 * The reply is the pallet's state itself, without the `Respuesta` wrapper that the loading calls
 * have.
 */
export const callInfoStatusXSerialNumberForExpedition = (idArticuloNumeroSerie: number) =>
  get<EstadoPaleParaCarga>('/EstadoArticuloNumeroSerieParaCargas', { idArticuloNumeroSerie })

/** `idLineaPedidoVenta` is 0 when there is no sales order. */
export const callReservarYCargarPaleXOrdenCarga = (
  pallets: PaleACargar[],
  idLineaOrdenCarga: number,
  idOrdenCarga: number,
  idLineaPedidoVenta: number,
) =>
  post<Respuesta<never, PalesCargados>>(
    '/ReservarYCargarPaleXOrdenCarga',
    { idLineaOrdenCarga, idOrdenCarga, idLineaPedidoVenta },
    pallets,
  )

/**
 * For pallets without an order line: no line id goes along, and `conPedido` takes the place of the
 * sales order line's id.
 */
export const CallCargarPaleXOrdenCargaSinLineaOrden = (
  pallets: PaleACargar[],
  idOrdenCarga: number,
  conPedido: boolean,
) =>
  post<Respuesta<never, PalesCargados>>(
    '/CargarPaleXOrdenCargaSinLineaOrdenCarga',
    { idOrdenCarga, conPedido },
    pallets,
  )

/** `idLineaOrdenCarga` is the id of the pallet's slot. State 0 unloads it. */
export const callChangeStatusPale = (
  idArticuloNumeroSerie: number,
  idLineaOrdenCarga: number,
  idOrdenCarga: number,
  estado: number,
) =>
  post<RespuestaValidacion>(
    '/CambiarEstadoPaleXOrdenCarga',
    { idArticuloNumeroSerie, idLineaOrdenCarga, idOrdenCarga, estado },
    null,
  )

/** `idLineaOrdenCarga` is the id of the pallet's slot. */
export const callChangeTemperaturePale = (
  idArticuloNumeroSerie: number,
  idLineaOrdenCarga: number,
  temperatura: number | string,
) =>
  post<RespuestaValidacion>(
    '/CambiarTemperaturaPaleLineaOrdenCarga',
    { idArticuloNumeroSerie, idLineaOrdenCarga, temperatura },
    null,
  )
