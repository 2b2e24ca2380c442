/*
 * Plans order lines at palletizing points, changes, removes or distributes those plans, and reads
 * planning incidents and sends back their resolutions. Changes made of single values go in the
 * query through `get`, while lists of rows go in the body through `post`. `Once` is a type import,
 * so it marks certain replies for the compiler and adds nothing to the request.
 */
import type { Respuesta } from '@tillora/common/respuesta'
import type {
  GestionIncidenciaPlanificacionLineaPedidoVenta,
  IncidenciaPlanificacion,
  InfoDistribucionPlanificacion,
} from '@tillora/common/traceability/planificacion'
import type { Once } from '@/js/services/once'
import { gestionPedidos, type Ids } from '../resources'

/**
 * One order line planned at one palletizing point. The English names stay on this side: the call
 * below maps each to the endpoint's key, so a new field has no effect until it is mapped there.
 */
export interface NewPlanificacion {
  salesOrderLineId: number
  palletizingPointId: number
  productionLineId: number
  /** Pallets. */
  quantity: number
  /**
   * Neither this id nor the next has a default, so a null or a missing one is handed on as it is.
   */
  productionOrderId?: number | null
  plannedProductionOutputPartId?: number | null
}

/** Gives the id of the new planning. */
export const callPlanificarPedidoEnPuntoPaletizado = (planificacion: NewPlanificacion) =>
  gestionPedidos.get<Once<Respuesta<number>>>('/PlanificarPedidoEnPuntoPaletizado', {
    idLineaPedido: planificacion.salesOrderLineId,
    idPuntoPaletizado: planificacion.palletizingPointId,
    idLineaProduccion: planificacion.productionLineId,
    cantidad: planificacion.quantity,
    idOrdenProduccion: planificacion.productionOrderId,
    idParteProduccionPrevistoSalida: planificacion.plannedProductionOutputPartId,
  })

/** Refuses with `Codigo` 214 when the order has to be finished first. */
export const callEliminarPedidoPlanificadoEnPuntoPaletizado = (
  idParteProduccionPrevSalidaPPal: number,
  idPuntoPaletizado: number,
  idLineaPedidoVenta: number,
) =>
  gestionPedidos.get<Respuesta>('/EliminarPedidoPlanificadoEnPuntoPaletizado', {
    idParteProduccionPrevSalidaPPal,
    idPuntoPaletizado,
    idLineaPedidoVenta,
  })

/** `Mensaje` is a plain text, on success too. */
export const callActualizarCantidadDePalesPlanificadosConLaCantidadActualPendienteDelPedido = (
  idPuntoPaletizado: number,
  idLineaPedidoVenta: number,
  idParteProduccionPrevistoSalidaPuntoPaletizado: number,
  idOrdenProduccion: number,
) =>
  gestionPedidos.get<Respuesta>(
    '/ActualizarCantidadDePalesPlanificadosConLaCantidadActualPendienteDelPedido',
    {
      idPuntoPaletizado,
      idLineaPedidoVenta,
      idParteProduccionPrevistoSalidaPuntoPaletizado,
      idOrdenProduccion,
    },
  )

/**
 * The line that the pallets leave is not a parameter: the request carries the two part ids, the
 * number of pallets and the new line.
 */
export const callAsignarPalesDeLineaPedidoEnOtraLineaDeProduccion = (
  idParteProduccion: number,
  idParteProduccionPrevistoSalida: number,
  cantidadPalesCambiar: number,
  idNuevaLineaProduccion: number,
) =>
  gestionPedidos.get<Respuesta>('/AsignarPalesDeLineaPedidoEnOtraLineaDeProduccion', {
    idParteProduccion,
    idParteProduccionPrevistoSalida,
    cantidadPalesCambiar,
    idNuevaLineaProduccion,
  })

export const callDistribuirPlanificacionXLineasProduccion = (distribucion: InfoDistribucionPlanificacion[]) =>
  gestionPedidos.post<Once<Respuesta>>('/DistribuirPlanificacionXLineasProduccion', {}, distribucion)

/**
 * Goes through `get` to an endpoint named like a read, yet its reply is typed `Once`, as for
 * planning and distributing.
 */
export const callCrearOrdenYPartePorLineaPedido = (idLineaProduccion: number, idsLineaPedidoVenta: Ids) =>
  gestionPedidos.get<Once<Respuesta>>('/GetOrderAndProductionPartByOrderLine', {
    idLineaProduccion,
    idsLineaPedidoVenta,
  })

export const callObtenerIncidenciasPlanificacion = (idLineaProduccion: number) =>
  gestionPedidos.get<Respuesta<IncidenciaPlanificacion[]>>('/IncidenciasPlanificacion', { idLineaProduccion })

/**
 * The resolutions travel together as one body, so a batch takes a single request.
 */
export const callGestionarIncidenciasPlanificacionLineaPedidoVenta = (
  resoluciones: GestionIncidenciaPlanificacionLineaPedidoVenta[],
) =>
  gestionPedidos.post<Once<Respuesta>>('/GestionarIncidenciasPlanificacionLineaPedidoVenta', {}, resoluciones)
