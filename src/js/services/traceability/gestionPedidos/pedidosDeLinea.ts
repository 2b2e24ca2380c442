/*
 * Reads the orders of a production line by stage, from those still to be planned, through the
 * planned ones, to the completed ones, and adds auxiliary data and estimated yields for order
 * lines. The id of the line is the key for all of them except the auxiliary data, which goes by
 * order line.
 */
import { TipoCalculoRendimiento } from '@tillora/common/enumsProduccion'
import type { Respuesta } from '@tillora/common/respuesta'
import type { DatoAuxiliar, PedidoPlanificadoParaPaletizado } from '@tillora/common/traceability/pedido'
import type {
  EstimacionRendimientoParteProduccion,
  PedidoCompletadoLineaProduccion,
  PedidoPlanificadoLineaProduccion,
  PlanificacionEnPunto,
} from '@tillora/common/traceability/planificacion'
import { asList } from '@/js/services/api'
import { gestionPedidos } from '../resources'

export const callObtenerPedidosPendientesPlanificacionXLineaProduccion = (idLineaProduccion: number) =>
  gestionPedidos.get<Respuesta<PedidoPlanificadoParaPaletizado[]>>(
    '/PedidosPendientesPlanificacionXLineaProduccion',
    { idLineaProduccion },
  )

export const callObtenerPedidosPlanificadosLineaProduccion = (idLineaProduccion: number) =>
  gestionPedidos.get<Respuesta<PedidoPlanificadoLineaProduccion[]>>('/PedidosPlanificadosLineaProduccion', {
    idLineaProduccion,
  })

/**
 * The reply is typed as a bare array and not as a `Respuesta` like the others here, so it passes
 * through `asList` before it reaches the caller.
 */
export const callPlanificacionesEnPuntosPaletizadoXLinea = (idLineaProduccion: number) =>
  asList(
    gestionPedidos.get<PlanificacionEnPunto[]>('/PlanificacionesEnPuntoPaletizadoXLinea', {
      idLineaProduccion,
    }),
  )

/**
 * This reply type names no rows; the variant by day below does.
 */
export const callObtenerPedidosCompletosLineaProduccion = (idLineaProduccion: number) =>
  gestionPedidos.get<Respuesta>('/PedidosCompletadosLineaProduccion', { idLineaProduccion })

/** `jornada` is day/month/year, without leading zeros. */
export const callObtenerPedidosCompletosLineaProduccionXJornada = (
  idLineaProduccion: number,
  jornada: string,
) =>
  gestionPedidos.get<Respuesta<PedidoCompletadoLineaProduccion[]>>(
    '/PedidosCompletadosLineaProduccionXJornada',
    {
      idLineaProduccion,
      jornada,
    },
  )

export const callObtenerDatosAuxiliaresXLineaPedidoVenta = (idLineaPedidoVenta: number) =>
  gestionPedidos.get<Respuesta<DatoAuxiliar[]>>('/DatosAuxiliaresXLineaPedidoVenta', { idLineaPedidoVenta })

/**
 * Takes English names and maps them to the endpoint's keys. `{ productionLineId: 7 }` sends
 * `idLineaProduccion` 7 and `tipoCalculoRendimiento` 0, the value of `Estandar`.
 */
export const callObtenerRendimientosEstimadosLineasPedidosActivosDeXLineaProduccion = ({
  productionLineId,
  yieldCalculationType = TipoCalculoRendimiento.Estandar,
}: {
  productionLineId: number
  yieldCalculationType?: TipoCalculoRendimiento
}) =>
  gestionPedidos.get<Respuesta<EstimacionRendimientoParteProduccion[]>>(
    '/RendimientosEstimadosLineasPedidosActivosDeXLineaProduccion',
    { idLineaProduccion: productionLineId, tipoCalculoRendimiento: yieldCalculationType },
  )
