import { testContract, type Contract, type Operations } from '@/js/services/testContract'

const modules = import.meta.glob<Operations>(['./*.ts', '!./*.test.ts'], { eager: true })

const endpoints = `The planner's operations.

/api/Produccion/Planificador
callFetchPendingPlanificationsByDate GET /PlanificacionesPendientes startDate>fechaInicio endDate>fechaFin warehouseId>idAlmacen
callFetchPlanificationsBySalesOrderLine GET /PlanificacionesXLineaPedidoVenta idLineaPedidoVenta
callProposePlanningOrders POST /ProponerPlanificaciones BODY
callDistributePlannedOrder POST /DistribuirPedidoPlanificado productionOrderId>idOrdenProduccion salesOrderLineId>idLineaPedidoVenta pendingPalletId>idPartesProduccionPrevistoSalidaPuntoPaletizado productionLineId>idLineaProduccion palletizingPointId>idPuntoPaletizado quantity>cantidad
callReleasePendingPallets POST /LiberarPalesPendientes productionOrderId>idOrdenProduccion salesOrderLineId>idLineaPedidoVenta pendingPalletId>idParteProduccionPrevistoSalida`

const QUILLON = 'Produccion.Quillon'
const POR_ARTICULO = 'Comun.CantidadPorArticuloJSON'

// prettier-ignore
const procedures: Contract['procedures'] = [
  ['callFetchPlanificationsQuantityPerProductionLine', [{ productionLinesIds: [4, 9], enterpriseGroupId: 2 }], 'APPTILLORA_CantidadPlanificacionesLineasProduccion', { idsLineasProduccion: '4,9', idGrupoEmpresarial: 2 }, `${QUILLON}.CantidadLineaProduccion`],
  ['callReferenciasPedidosVenta', ['q:a'], 'APPTILLORA_ReferenciasPedidosVenta', { filtro: 'q:a' }, 'Ventas.PedidoVentaJSON'],
  ['callForecastOrdersEndXProductionLine', [{ productionLineId: 4, yieldCalculationType: 1, includeStops: true }], 'APPTILLORA_PrevisionFinPedidosXLineaProduccion', { idLineaProduccion: 4, fechaHoraInicio: null, tipoCalculoRendimiento: 1, incluirParadas: true }, `${QUILLON}.EstimacionTrabajo`],
  ['callPerformanceByProductHistory', [{ articleId: 1, containerId: 2 }], 'APPTILLORA_RendimientoSegunHistoricoProducto', { idLineaProduccion: null, idArticulo: 1, idEnvase: 2 }, `${QUILLON}.RendimientoSegunHistoricoProductoJSON`],
  ['callPerformanceByFamilyHistory', [{ familyId: 1, containerId: 2 }], 'APPTILLORA_RendimientoSegunHistoricoFamilia', { idLineaProduccion: null, idFamilia: 1, idEnvase: 2 }, `${QUILLON}.RendimientoSegunHistoricoFamiliaJSON`],
  ['callFetchProductsStock', [{ warehouseId: 3, articleFamilyIds: [7] }], 'APPTILLORA_ExistenciasProductos', { idsArticulo: '', idAlmacen: 3, idUbicacion: null, idsFamiliaArticulo: '7' }, 'Comun.CantidadesPorFamiliaArticuloJSON'],
  ['callFetchMaterialsStock', [{ articleIds: [8, 9], warehouseId: 3 }], 'APPTILLORA_ExistenciasMateriales', { idsArticulo: '8,9', idAlmacen: 3, idUbicacion: null }, POR_ARTICULO],
  ['callFetchMaterialsStock', [{ articleIds: null }], 'APPTILLORA_ExistenciasMateriales', { idsArticulo: null, idAlmacen: null, idUbicacion: null }, POR_ARTICULO],
  ['callFetchArticleFamilyAccumulatedConsumptionInPlanifications', [{ warehouseId: 3, articleFamilyIds: [7] }], 'APPTILLORA_PendienteDeConsumirFamiliasPlanificacionesEnCurso', { idAlmacen: 3, idsFamiliaArticulo: '7' }, 'Comun.CantidadPorFamiliaArticuloJSON'],
  ['callFetchMaterialsAccumulatedConsumptionInPlanifications', [{ warehouseId: 3, articleIds: [8, 9] }], 'APPTILLORA_PendienteDeConsumirMaterialesPlanificacionesEnCurso', { idAlmacen: 3, idsArticuloMaterial: '8,9' }, POR_ARTICULO],
]

// It takes a list of ids, for which the table has no sign; the planner's own tests check its request.
const { callFetchPlanificationsByProductionLines: _, ...operations }: Operations = Object.assign(
  {},
  ...Object.values(modules),
)

testContract(operations, { endpoints, procedures, queries: [] })
