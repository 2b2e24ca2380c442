import type { Articulo } from './articulo'
import type { PuntoVolcado } from './linea'
import type { Existencia } from './pale'
import type { LineaPedidoVenta } from './pedido'

/** A batch of raw produce. */
export interface Partida {
  Id: number
  Serie: string
  Numero: number
  IdentificadorUnicoCodigoDeBarras?: string
  Articulo?: Articulo
  /** In the unit of the record that embeds the batch. */
  Cantidad?: number
  Envases?: number
  PesoNeto?: number
  Existencias?: Existencia[]
  IdEnvaseEntrada?: number
}

export interface Lote {
  Id: number
  Codigo: string
}

export interface DatoOrigen {
  Id: number
  Partida: Partida
  CantidadEnvases?: number
}

export interface PartidaEnPuntoDevolcado {
  Id: number
  Activa: boolean
  Partida?: Partida
  PuntoVolcado: PuntoVolcado
  FechaEstado: string
  Lote: Lote | null
  /** Only in the lists of recent batches. */
  EntidadVolcada?: { NumeroSerie: string } | null
  /** From here on, only in the lists with kilos. */
  EsPartidaDeEntrada?: boolean
  DatosOrigen?: DatoOrigen[] | null
  PesoVolcado?: number
  CantidadConfeccionada?: number
}

export interface DetallePartidaVolcadaSegunConsumo {
  LineaPedidoVenta: LineaPedidoVenta
  FueraUso: boolean
  Seleccionada?: boolean
}

export interface PartidaVolcadaSegunConsumo {
  Partida?: Partida
  Articulo: Articulo
  PuntoVolcado: PuntoVolcado
  FechaVolcado: string
  FueraUso: boolean
  Detalle?: DetallePartidaVolcadaSegunConsumo[] | null
  CantidadVolcada: number
  CantidadConfeccionada: number
  CantidadDisponible: number
}
