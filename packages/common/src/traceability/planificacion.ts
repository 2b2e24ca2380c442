/*
 * Types for planning sales-order lines on production lines and following their progress. An
 * incident carries the order line, the kind of change and the pallets still to be assigned; its
 * handling repeats the line and the kind, and settles on one production line and a number of
 * pallets. The status lists share a flat base, which pending and completed orders extend with
 * their own progress figures.
 */
import type { TipoIncidenciaPlanificacionLineaPedidoVenta } from './enumeradosTA'
import type { LineaProduccion } from './linea'
import type { LineaPedidoVenta, PedidoPlanificadoParaPaletizado } from './pedido'
import type { ConId } from '../entidad'

export interface PlanificacionEnPunto extends PedidoPlanificadoParaPaletizado {
  /**
   * Required here, while the base type lets it be missing or null, so code that gets this type can
   * read its `Id` without a check.
   */
  PuntoPaletizado: ConId
}

export interface InfoDistribucionPlanificacion {
  LineaPedidoVenta: ConId
  ParteProduccionPrevistoSalida: ConId | null
  LineaProduccionDestino: LineaProduccion
  /** Pallets. */
  Cantidad: number
}

export interface IncidenciaPlanificacion {
  /**
   * `AUMENTO` is 0, so compare with the constants: a truthiness test would take an increase for a
   * missing type.
   */
  Tipo: TipoIncidenciaPlanificacionLineaPedidoVenta
  LineaPedidoVenta: LineaPedidoVenta
  ParteProduccion: ConId | null
  Mensaje: string
  /** Where an increase or a decrease may be settled. */
  LineasProduccion: LineaProduccion[] | null
  CantidadPalesPendientesAsignar: number
}

/** `Id` is that of a planned output part. */
export type PalesDeParte = ConId &
  Pick<PedidoPlanificadoParaPaletizado, 'CantidadPalet' | 'CantidadPalesTotalesDeLaLineaPedido'>

interface ParteNumerado {
  Serie: string | null
  Numero: number
}

/**
 * The number of the part sits two levels down, in `ParteProduccionPrevisto.ParteProduccion`, and
 * either level can be null.
 */
export interface SalidaPrevista {
  LugarProduccion: { Nombre: string } | null
  LineaProduccion: { Nombre: string } | null
  ParteProduccionPrevisto: { ParteProduccion: ParteNumerado | null } | null
  /** Pallets. */
  Cantidad: number
}

/** A sales-order line comes once for each of its planned outputs. */
export interface LineaPedidoParaProduccion extends Pick<
  PedidoPlanificadoParaPaletizado,
  'IdLineaPedidoVenta' | 'Producto' | 'Envase' | 'Pale' | 'Marca' | 'DireccionDeEnvio'
> {
  /**
   * `IdLineaPedidoVenta` repeats across the entries of one order line, so it cannot serve alone as
   * a unique key for a list of them.
   */
  LineaPedidoVenta: LineaPedidoVenta
  ParteProduccion: ParteNumerado | null
  ParteProduccionPrevistoSalida: SalidaPrevista | null
}

/**
 * Takes a single `LineaProduccion`, where the incident offers a list that may be null.
 */
export interface GestionIncidenciaPlanificacionLineaPedidoVenta {
  LineaPedidoVenta: LineaPedidoVenta
  ParteProduccion: ConId | null
  TipoIncidencia: TipoIncidenciaPlanificacionLineaPedidoVenta
  CantidadPales: number
  LineaProduccion: LineaProduccion
}

/** An order of a line as the planning status lists it: flat, with texts in place of records. */
export interface PedidoDeLinea {
  IdLineaPedidoVenta: number
  Id_PedidoVenta: number
  Id_ParteProduccion: number
  SerieParteProduccion: string
  NumeroParteProduccion: number
  IdParteProduccionReal: number
  CodigoLote?: string | null
  Referencia?: string | null
  DireccionEnvio: string | null
  ObservacionesCabecera: string | null
  ObservacionesLinea: string | null
  Pedido: string
  NombreCompleto: string
  Producto: string
  Envase: string
  CantidadPalet: number
  CantidadEnvase: number
  CantidadReservada: number
  PesoNeto: number
}

/**
 * `CantidadEnvaseRealizadoReal` counts containers, as the inherited `CantidadEnvase` does, whereas
 * `CantidadPalet` counts pallets.
 */
export interface PedidoPlanificadoLineaProduccion extends PedidoDeLinea {
  /** Of its costs. */
  Estado: 'PENDIENTE' | 'INICIADO' | 'PAUSADO'
  Prioridad: number
  HoraInicio: string
  CantidadEnvaseRealizadoReal: number
  PorcentajeRealCompletado: number
  /** Set on the device. */
  Rendimiento?: EstimacionRendimientoParteProduccion
  /** Set on the device. */
  NumeroTrabajadoresLineaPedido?: number
}

export interface PedidoCompletadoLineaProduccion extends PedidoDeLinea {
  FechaInicio: string | null
  Porcentaje: number
}

export interface EstimacionRendimientoParteProduccion {
  /**
   * Can be null, so check it before matching an estimate to its order by `Id`.
   */
  LineaPedidoVenta: ConId | null
  PorcentajeEstimadoCompletado: number
  PorcentajeRealCompletado: number
  CantidadEnvasesPrevistos: number
  CantidadEnvasesProducidos: number
  TipoSituacionColor: 'Verde' | 'Naranja' | 'Rojo'
  LineaProduccionPedidoSituacion?: { TipoLineaProduccionPedidoSituacion: number } | null
}

export interface IntervaloNumeroTrabajadores {
  Id: number
  HoraInicio: string
  HoraFin: string | null
  NumeroTrabajadores: number
  /** Only in the intervals of an order line. */
  Fecha?: string
}
