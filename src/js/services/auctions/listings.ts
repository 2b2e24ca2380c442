/*
 * Wraps the auction operations of the ERP: finding, creating, saving and deleting sales listings,
 * and reading or adding order lines. Each call goes through the resource helpers, which take path,
 * query and body in that order. Operations that answer a bare list pass through asList, which
 * turns null into [] and throws UnreadableReply for anything else that is not an array.
 */
import type { Entorno } from '@tillora/common/entorno'
import type { Fecha, Respuesta } from '@tillora/common/respuesta'
import type {
  CambiarEstadoListines,
  EstadoMercanciaPedida,
  ListinBreve,
  ListinVenta,
  ListinVentaRequest,
  NuevaLineaPedidoVenta,
} from '@tillora/common/sales/subasta'
import type { Sujeto } from '@tillora/common/sujetos'
import type { LineaPedidoVenta } from '@tillora/common/traceability/pedido'
import { ApiModule, asList, resource } from '@/js/services/api'
import type { Once } from '@/js/services/once'

/**
 * The root is put before each path: callDeleteSalesListing(5) sends DELETE to
 * /api/Alhondigas/Subasta/SalesListing with id=5 in the query.
 */
const { get, post, del } = resource(`${ApiModule.Alhondigas}/Subasta`)

/** The listings of the environment's sale. */
export const callFetchOpenSalesListing = (entorno: Entorno) =>
  asList(post<ListinVenta[]>('/OpenSalesListings', {}, entorno))

/** `Tag` is the listing that already has these values. */
export const callGetSalesListingValidation = (
  idCentroSubasta: number,
  idVenta: number,
  idVendedor: number,
  idArticulo: number,
  precio: number,
  idCliente: number,
  corte?: number | string | null,
) =>
  get<Respuesta<never, ListinBreve | null>>('/GetSalesListingXVenArtPreCliCor', {
    idCentroSubasta,
    idVenta,
    idVendedor,
    idArticulo,
    precio,
    idCliente,
    corte: corte || undefined,
  })

type SavedListing = Respuesta<never, ListinBreve>

/** Without an `Id`. */
export const callCreateSalesListing = (listing: ListinVentaRequest) =>
  post<Once<SavedListing>>('/SalesListing', {}, listing)

/**
 * Sends the same method and path as callCreateSalesListing; only the reply type differs, which
 * there is wrapped in Once.
 */
export const callSaveSalesListing = (listing: ListinVentaRequest) =>
  post<SavedListing>('/SalesListing', {}, listing)

export const callDeleteSalesListing = (id: number) => del<Respuesta>('/SalesListing', { id })

/**
 * The reply is typed unknown, so a caller must check it before reading anything from it.
 */
export const callFetchChangeStatusSalesListing = (change: CambiarEstadoListines) =>
  post<unknown>('/SalesListingStatus', {}, change)

/** The persons whom the broker has authorised. */
export const callGetSalesListingAuthorized = (idCorredor: number) =>
  asList(get<Sujeto[]>('/GetAuthorized', { idCorredor }))

/**
 * All criteria travel in the query, although this is a POST; the body is an explicit null.
 */
export const callFetchGetSalesOrderLines = (
  idCliente: number,
  idArticulo: number,
  fecha: Fecha,
  idEnvase: number,
  idCentro: number,
) =>
  asList(
    post<LineaPedidoVenta[]>(
      '/GetSalesOrderLines',
      { idCliente, idArticulo, fecha, idEnvase, idCentro },
      null,
    ),
  )

/**
 * Typed with Once, like the creation of a listing, since this too adds a record.
 */
export const callSaveOrderLine = (line: NuevaLineaPedidoVenta) =>
  post<Once<Respuesta<never, LineaPedidoVenta>>>('/OrderLine', {}, line)

export const callFetchStatusOfOrderedGoods = (listing: ListinVenta) =>
  post<EstadoMercanciaPedida>('/OrderedGoodsStatus', {}, listing)
