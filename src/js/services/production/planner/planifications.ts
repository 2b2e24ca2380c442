import type {
  CantidadLineaProduccion,
  Planification,
  PlanningRequest,
  PlanningResponse,
} from '@tillora/common/production/planificador'
import { parametrosSP, type Respuesta } from '@tillora/common/respuesta'
import { ApiModule, asList, resource } from '@/js/services/api'
import type { Once } from '@/js/services/once'
import { callExecuteSPERP } from '@/js/services/procedures'

const { get, post } = resource(`${ApiModule.Production}/Planificador`)

export const callFetchPlanificationsByProductionLines = (productionLinesIds: number[]) =>
  asList(
    get<Planification[]>('/PlanificacionesXLineasProduccion', {
      idsLineasProduccion: productionLinesIds.join(),
    }),
  )

/** The dates are "DD/MM/YYYY HH:mm"; warehouse 0 means all of them. */
export const callFetchPendingPlanificationsByDate = (period: {
  startDate: string
  endDate: string
  warehouseId: number
}) =>
  asList(
    get<Planification[]>('/PlanificacionesPendientes', {
      fechaInicio: period.startDate,
      fechaFin: period.endDate,
      idAlmacen: period.warehouseId,
    }),
  )

export const callFetchPlanificationsBySalesOrderLine = (idLineaPedidoVenta: number) =>
  asList(get<Planification[]>('/PlanificacionesXLineaPedidoVenta', { idLineaPedidoVenta }))

export const callFetchPlanificationsQuantityPerProductionLine = (lines: {
  productionLinesIds: number[]
  enterpriseGroupId: number
}) =>
  callExecuteSPERP<CantidadLineaProduccion>(
    'APPTILLORA_CantidadPlanificacionesLineasProduccion',
    parametrosSP({
      idsLineasProduccion: lines.productionLinesIds.join(),
      idGrupoEmpresarial: lines.enterpriseGroupId,
    }),
    'Produccion.Quillon.CantidadLineaProduccion',
  )

/** Changes nothing in the ERP. */
export const callProposePlanningOrders = (request: PlanningRequest) =>
  post<Respuesta<never, PlanningResponse | null>>('/ProponerPlanificaciones', {}, request)

/** `pendingPalletId` is the id of the planning. */
export const callDistributePlannedOrder = (distribution: {
  productionOrderId: number
  salesOrderLineId: number
  pendingPalletId: number
  productionLineId: number
  palletizingPointId: number
  quantity: number
}) =>
  post<Once<Respuesta>>('/DistribuirPedidoPlanificado', {
    idOrdenProduccion: distribution.productionOrderId,
    idLineaPedidoVenta: distribution.salesOrderLineId,
    idPartesProduccionPrevistoSalidaPuntoPaletizado: distribution.pendingPalletId,
    idLineaProduccion: distribution.productionLineId,
    idPuntoPaletizado: distribution.palletizingPointId,
    cantidad: distribution.quantity,
  })

/** `pendingPalletId` is the id of the expected output part. */
export const callReleasePendingPallets = (release: {
  productionOrderId: number
  salesOrderLineId: number
  pendingPalletId: number
}) =>
  post<Respuesta>('/LiberarPalesPendientes', {
    idOrdenProduccion: release.productionOrderId,
    idLineaPedidoVenta: release.salesOrderLineId,
    idParteProduccionPrevistoSalida: release.pendingPalletId,
  })

export const callReferenciasPedidosVenta = (filtro: string) =>
  callExecuteSPERP<{ Id: number; Referencia?: string | null }>(
    'APPTILLORA_ReferenciasPedidosVenta',
    parametrosSP({ filtro }),
    'Ventas.PedidoVentaJSON',
  )
