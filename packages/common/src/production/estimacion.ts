import type { ConId } from '../entidad'
import type { LineaPedidoVentaPlanificador } from './planificador'

export interface IntervaloAfectado {
  Id: number
  /** False for time outside the line's shifts. */
  Productivo: boolean
  FechaInicio: string
  FechaFin: string
}

export interface EstimacionTrabajoLineaPedido {
  /** The sales-order line's. */
  Id: number
  Orden?: number | null
  LineaPedidoVenta?: LineaPedidoVentaPlanificador | null
  PuntoPaletizado?: ConId | null
  EnvasesReservadosLineaPedido: number
  EnvasesRestantesLineaPedido: number
  FechaInicioEstimada?: string | null
  FechaFinEstimadaLineaPedido?: string | null
  NroOperariosOptimos: number
  IntervalosAfectados?: IntervaloAfectado[] | null
}

/** The ERP's forecast of the work of one line. */
export interface EstimacionTrabajo {
  EstimacionTrabajoLineaProduccion?: {
    /** The production line's. */
    Id: number
    LineaProduccion?: ConId | null
    PorcentajeOcupacion?: number | null
  } | null
  EstimacionTrabajoLineaPedido?: EstimacionTrabajoLineaPedido[] | null
}

/** What a product, or a family, has yielded on one line. */
export interface RendimientoSegunHistorico {
  LineaProduccion?: { Nombre: string } | null
  NroOperariosOptimos?: number | null
  MediaEnvaseHoraOperario?: number | null
}
