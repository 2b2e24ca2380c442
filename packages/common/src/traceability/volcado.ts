import type { Respuesta } from '../respuesta'
import type { Articulo, FamiliaArticulo } from './articulo'
import type { UnidadContenedora } from './pale'
import type { DatoOrigen, Lote, Partida } from './partida'
import type { Entidad } from '../entidad'

/** One entry of a dump point's queue. Its quantities are negative for goods taken back from the line. */
export interface ColaVolcado {
  Id: number
  Partida?: Partida | null
  IdPartida: number
  IdentificadorPartida: string
  IdUnidadLogistica?: number
  NumeroSerie?: string | null
  TipoEntidadVolcada?: string
  ArticuloNumeroSerieVolcado?: { NumeroSerie: string } | null
  FamiliaArticulo?: FamiliaArticulo | null
  Producto?: Articulo | null
  Cantidad: number
  CantidadEnvases: number
  FechaInicio: string
  /** `FECHA_VACIA` while it is active. */
  FechaFin: string
  Lote?: Lote | null
  DatosOrigen?: DatoOrigen[] | null
  /** Ready to show. */
  LineasPedidoVentaRelacionadas?: string
  /** From here on, only in the dumps of a family. */
  SeriePartida?: string
  Numero?: number
  DatosOrigenUnidadLogistica?: DatoOrigen[] | null
}

export const idPartidaDe = ({ Partida, IdPartida }: ColaVolcado) => Partida?.Id ?? IdPartida

/** A dump with the quantities that can still be taken back. */
export interface ElementoRecuperable extends ColaVolcado {
  Serie: string | null
  DescripcionArticulo: string
  ArticuloNumeroSerieDestrio?: { NumeroSerie: string } | null
  CantidadDestrio?: number
}

export interface LoteVolcado {
  Lote: Lote | null
  FechaInicio: string
  FechaFin: string | null
  ColasVolcado?: ColaVolcado[]
}

export interface ResumenFamiliaVolcada {
  Id: number
  NombreFamilia: string
  CantidadEnvases: number
  CantidadKilos: number
}

export interface PuntoVolcadoElementoProduccion {
  /** 0 while the element is not linked to the point. */
  Id: number
  ElementoProduccion: { Elemento: Entidad & { DescripcionCorta?: string } }
  FechaInicio: string | null
  FechaFin: string | null
}

export interface ElementoRecuperar {
  IdPartidaRecuperar: number
  IdColaVolcadoRecuperar: number
  CantidadCajasRecuperar: number
}

/** What a code stands for comes beside `Valor`, not in `Mensaje`. */
export interface RespuestaElementoProduccion extends Respuesta {
  /** 0 a logistic unit, 1 a batch. */
  TipoBusquedaEntidad?: number
  UnidadContenedora?: UnidadContenedora | null
  Partida?: Partida | null
  EstaEnExistencias?: boolean
}

/** A refusal with `Codigo` 600 names a batch that exists without stock. */
export interface RespuestaPartida extends Respuesta<Partida> {
  TipoEntidad?: string
  IdEntidadCreada?: number
}
