/*
 * Wraps the auction services so that callers pass only what was typed or chosen, while the sale,
 * warehouse, company and user are read from the environment at the moment of each call. The prefix
 * of a filter tells the kind of search: `q:` for text, `cb:` for a barcode.
 */
import { useParamRef } from '@tillora/params'
import {
  callFetchArticlesPerItem,
  callFetchBatchPerItem,
  callFetchBrokerPerClient,
  callFetchClientPerBrocker,
  callFetchSalesWithoutBlocking,
} from '@/js/services/auctions/lookups'
import { ExistePersonalizacionFlag } from '@/js/services/soportePersonalizacion'
import { entorno, idEmpresa, idGrupo } from '@/js/stores/entorno'

// The area's look-ups, within the user's work environment.

/** Where every sale goes through a broker's authorised person, and may serve a sales order. */
export const hasToCheckAuthorized = () => ExistePersonalizacionFlag('FrmAuctionsOperations', 'Ext069')

/**
 * A function and not a constant, so that each request carries the current user and time. Without
 * an environment the user is an empty text.
 */
const whoAsks = () => ({ user: entorno()?.Usuario.Codigo ?? '', date: new Date() })

export const findVentas = (text: string | number = '') =>
  callFetchSalesWithoutBlocking({
    filter: `q:${text}`,
    auctionCenter: entorno()?.CentroSubasta?.Id,
    idCampanya: entorno()?.Campanya?.Id,
  })

/**
 * Unlike its neighbours it adds no prefix: the caller hands over a finished filter, such as `cb:`
 * and a barcode.
 */
export const findArticulos = (filter: string) =>
  callFetchArticlesPerItem({ filter, idCompany: idEmpresa(), ...whoAsks() })

/** Without a barcode, all that are for sale. */
export const findPartidas = (idArticle: number, barcode = '') =>
  callFetchBatchPerItem({
    filter: `cb:${barcode}`,
    idWarehouse: entorno()?.Almacen?.Id,
    idSale: entorno()?.Venta?.Id,
    allowSellMultipleItemsMultipleSales: useParamRef('PermitirVenderPartidasMultiplesVentas').value ? 1 : 0,
    idArticle,
  })

/**
 * An `idBroker` left out or undefined becomes null through the default, so a caller may pass
 * `corredor?.Id` as it is.
 */
export const findClientes = (text: string, idBroker: number | null = null) =>
  callFetchClientPerBrocker({
    filter: `q:${text}`,
    idsBusinessGroup: `${idGrupo()}`,
    idBroker,
    idCompany: idEmpresa(),
    customization: hasToCheckAuthorized() ? 1 : 0,
    ...whoAsks(),
  })

export const findCorredores = (text: string, customerId: number | null = null) =>
  callFetchBrokerPerClient({
    filter: `q:${text}`,
    idsBusinessGroup: `${idGrupo()}`,
    customerId,
    ...whoAsks(),
  })
