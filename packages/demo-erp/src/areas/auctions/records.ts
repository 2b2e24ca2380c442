/*
 * Declares what the auction stores beside the house's own records and creates its lists empty.
 * Listings refer to sales, articles and customers by id, and the full objects are looked up when
 * an answer is built. `records` makes new arrays on each call, so data sets do not share them.
 */
import type { Venta } from '@tillora/common/entorno'
import type {
  ArticuloSubasta,
  CausaSinVender,
  ClienteSubasta,
  Corredor,
  CorteSubastaGenerico,
  Formulacion,
} from '@tillora/common/sales/subasta'
import type { Sujeto } from '@tillora/common/sujetos'

/** What the auction knows of one of the house's batches. */
export interface EntradaSubasta {
  idPartida: number
  idAlmacen: number
  Fecha: string
  kilosPorEnvase: number
  /** The packages of each of its logistic units. */
  unidades: number[]
}

export interface LineaListin {
  Id: number
  idPartida: number
  /**
   * Position in the batch's `unidades`, counted from 0.
   */
  unidad: number
  bultos: number
  /**
   * The weight of all the line's packages together, not of one.
   */
  kilos: number
}

export interface Listin {
  Id: number
  Numero: number
  idVenta: number
  idVendedor: number
  idArticulo: number
  /**
   * 0 when the listing has no customer; it then needs an `idCausa`.
   */
  idCliente: number
  idCorredor: number
  idCausa: number
  idLineaPedido: number
  Autorizado: Sujeto | null
  Precio: number
  Corte: string
  Observaciones: string
  /**
   * 0 is an open listing.
   */
  EstadoListin: number
  lineas: LineaListin[]
}

export const records = () => ({
  ventasSubasta: [] as (Venta & { idCampanya: number })[],
  articulosSubasta: [] as (Pick<ArticuloSubasta, 'Id' | 'Bloqueos' | 'ArticuloAgro'> & {
    precios: number[]
  })[],
  compradores: [] as Pick<ClienteSubasta, 'Id' | 'BloqueosPorProceso'>[],
  corredores: [] as (Corredor & { idsCliente: number[]; autorizados: Sujeto[] })[],
  causasSinVender: [] as CausaSinVender[],
  cortesSubasta: [] as CorteSubastaGenerico[],
  formulaciones: [] as (Formulacion & { idEnvase: number })[],
  entradasSubasta: [] as EntradaSubasta[],
  listines: [] as Listin[],
})
