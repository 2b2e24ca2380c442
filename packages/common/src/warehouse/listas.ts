import type { Articulo } from '../traceability/articulo'
import type { Ubicacion } from '../traceability/ubicacion'
import type { AcumuladoExistencias, ExistenciaDeLista } from './acumulado'

export interface Numerado {
  Serie: string | null
  Numero: number
}

/** What a list was made from, and what kind of id it is asked for by. */
export const OrigenLista = { Ninguno: 0, AlbaranCompra: 1, PedidoVenta: 1, ParteProduccion: 2 } as const

export interface MercanciaListaDeUbicaciones {
  Id: number
  Articulo: Articulo | null
  /** Where it is planned to go. */
  Ubicacion: Ubicacion | null
  CantidadPosicionar?: number
  CantidadPosicionada?: number
  UbicadoEnUbicacionPorDefecto?: boolean
  MercanciaPosicionada?:
    Pick<AcumuladoExistencias, 'Ubicacion' | 'Cantidad' | 'UbicacionDefectoArticulo'>[] | null
  AcumuladoExistencias?: ExistenciaDeLista[] | null
}

/** The goods of a purchase receipt, each with the location planned for it. */
export interface ListaDeUbicaciones extends Numerado {
  TipoDocumentoOrigen: number
  DocumentoOrigen: (Numerado & { Proveedor: { NombreProveedor: string } | null }) | null
  Lineas: MercanciaListaDeUbicaciones[] | null
}

export interface LineaUbicada extends MercanciaListaDeUbicaciones {
  Ubicacion: Ubicacion
  UbicadoEnUbicacionPorDefecto: boolean
}

/** The put-away pages' working copy. */
export interface ListaUbicada extends ListaDeUbicaciones {
  Lineas: LineaUbicada[]
}

export interface PedidoARecoger extends Numerado {
  Id: number
  /** 0 proposed, 1 firm, 2 rejected, 3 served. */
  EstadoPedido: number
}

export interface MercanciaListaDeUbicacionesParaRecoleccion {
  Id: number
  Articulo: Articulo | null
  Cantidad?: number
  /** Picked so far. */
  CantidadPosicionadaAlmacenDestino?: number
  CantidadDisponibleAlmacenOrigen?: number
  AcumuladoExistencias: ExistenciaDeLista[] | null
}

/** The goods to pick for a sales order, a production part or the list itself, each with its stock. */
export interface ListaDeUbicacionesParaRecoleccion extends Numerado {
  Id: number
  Fecha: string
  TipoDocumentoOrigen: number
  DocumentoOrigen:
    (Numerado & { Id: number; Cliente?: { Sujeto?: { NombreCompleto?: string } } | null }) | null
  UbicacionParaPreparacion: Ubicacion | null
  Lineas: MercanciaListaDeUbicacionesParaRecoleccion[] | null
}

/** One article of a picking list at one location. */
export interface ExistenciasUbicacionParaRecoleccion {
  MercanciaListaDeUbicacionesParaRecoleccion: MercanciaListaDeUbicacionesParaRecoleccion & {
    Articulo: Articulo
  }
  Ubicacion: Ubicacion
  CantidadDisponibleUbicacion: number
  AcumuladoExistencias: ExistenciaDeLista[]
  /** Against its name, true is overstock: it lies away from the article's default location. */
  UbicadoEnUbicacionPorDefecto: boolean
}

export interface PickingList extends Omit<ListaDeUbicacionesParaRecoleccion, 'Lineas'> {
  Lineas: ExistenciasUbicacionParaRecoleccion[]
  /** What is asked for and lies nowhere, or not any more. */
  LineasSinExistencias: MercanciaListaDeUbicacionesParaRecoleccion[]
}

/** A quantity taken from one stock line for one line of a picking list. */
export interface ElementoRecoleccionPicking {
  MercanciaListaDeUbicacionesParaRecoleccion: MercanciaListaDeUbicacionesParaRecoleccion
  Existencia: ExistenciaDeLista
  Cantidad: number
  UbicacionDestino: Ubicacion
}
