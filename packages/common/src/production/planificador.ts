import type { ConId, Entidad } from '../entidad'
import type { TipoEstadoProduccionPuntoPaletizado } from '../enumsProduccion'
import type { Articulo, Marca } from '../traceability/articulo'
import type { LineaProduccion, PuntoPaletizado } from '../traceability/linea'
import type { PedidoVenta } from '../traceability/pedido'

export interface DetallePrioridad {
  Nombre: string
  Peso: number
}

export interface MensajePropuesta {
  Titulo?: string | null
  TextoMensaje?: string | null
}

export interface LineaPedidoVentaPlanificador {
  Id: number
  /** The line's number within its order. */
  Orden?: number | null
  FechaSalida?: string | null
  FechaPrevistaEntrega?: string | null
  PedidoVenta?:
    (PedidoVenta & { FechaEntrega?: string | null; Observaciones?: { Texto: string } | null }) | null
}

export interface ParteProduccionPrevistoSalida {
  Id: number
  /** The line that is to make it. */
  LugarProduccion?: (Entidad & Pick<LineaProduccion, 'Almacen'>) | null
  PuntosPaletizadoProduccion?: ConId[] | null
}

export interface Documento extends ConId {
  Serie?: string | null
  Numero?: number
}

export interface ParteProduccionPlanificador extends Documento {
  ParteProduccionReal?: (ConId & { FechaInicio?: string | null; FechaFinal?: string | null }) | null
  /** One for each time that its costs were started or resumed. */
  LineasProduccion?: { FechaFinReal?: string | null }[] | null
}

/** Pallets of a sales-order line: pending, planned at a palletizing point, or proposed for one. */
export interface PedidoPlanificadoParaPaletizadoPlanificador {
  /** Unique among the pending ones and among the planned ones, but not across them. */
  Id: number
  /** The id of the planning itself, once there is one. */
  IdPartesProduccionPrevistoSalidaPuntoPaletizado?: number
  TipoEstado?: TipoEstadoProduccionPuntoPaletizado
  LineaPedidoVenta?: LineaPedidoVentaPlanificador | null
  Producto?: Articulo | null
  Envase?: Articulo | null
  Marca?: Marca | null
  Lote?: { Codigo: string } | null
  CantidadPalet: number
  CantidadEnvasesPorPalet: number
  NumeroEnvases: number
  UnidadesPorEnvase: number
  /** Units. */
  Cantidad: number
  CantidadPalesTotalesDeLaLineaPedido?: number
  PesoBruto?: number | null
  PesoNeto?: number | null
  OrdenProduccion?: Documento | null
  ParteProduccion?: ParteProduccionPlanificador | null
  ParteProduccionPrevistoSalida?: ParteProduccionPrevistoSalida | null
  PuntoPaletizado?:
    (ConId & { Nombre?: string; DescripcionCorta?: string; LineaProduccion?: ConId | null }) | null
  PrioridadAcumulada?: number
  LineasDetallePrioridad?: DetallePrioridad[] | null
  /** Why a proposal could not place it. */
  MensajesInformacion?: MensajePropuesta[] | null
  /** Set on the device, as are the two that follow. */
  PropuestoParaPlanificacion?: boolean
  PlanificacionDividida?: boolean
  PlanificacionDivididaIdOrigen?: number
}

export type Planification = PedidoPlanificadoParaPaletizadoPlanificador

export interface PuntoPaletizadoPlanificador extends PuntoPaletizado {
  /** Missing until something has been loaded for it. */
  Planificaciones?: Planification[]
}

export interface LineaProduccionPlanificador extends LineaProduccion {
  PuntosDePaletizado?: PuntoPaletizadoPlanificador[] | null
}

export interface CantidadLineaProduccion {
  LineaProduccion?: ConId | null
  CantidadPlanificados?: number
  CantidadTrabajadores?: number
  CantidadTrabajadoresOptimos?: number
}

export interface PlanificationCriterionQuillon {
  Name: string
  Description: string
  Type: number
  Order: number
  Weight: number
  Value?: ConId[] | true
}

export interface PlanningRequest {
  ProductionLines: LineaProduccionPlanificador[]
  PlanningOrders: Planification[]
  Criteria: PlanificationCriterionQuillon[]
  Model: number
  UseHistoricalDataForPerformanceCalculations: boolean
}

export interface PlanningResponse {
  SuccessfulPlans?: Planification[] | null
  FailedPlans?: Planification[] | null
}
