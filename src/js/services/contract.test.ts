/*
 * Checks what the service functions send to the ERP against tables of expected requests. The
 * functions are collected from the service modules by a glob and merged into one object under
 * their export names, which is how a row names its function. The rows for stored procedures and
 * for query strings go with the text of contract.txt into testContract, which hands back the fake
 * whose answer is set before each test. Some functions have two rows, one with arguments and one
 * with none, so that their defaults are pinned as well.
 */
import { beforeEach } from 'vitest'
import endpoints from './contract.txt?raw'
import { NOW, testContract, type Contract, type Operations } from './testContract'

/**
 * Eager loading gives the module objects at once instead of functions that import them later, so
 * they can be merged right below. A pattern reaches just the files directly inside a named folder:
 * a new folder has to be added to the braces before its functions are seen here, while a new file
 * in a listed folder is picked up by itself. The patterns with an exclamation mark take out tests
 * and resource.ts files at any depth. Since the modules are merged with Object.assign, two exports
 * of the same name would leave only the later one.
 */
const modules = import.meta.glob<Operations>(
  [
    './{shell,masterData,production,presence,expeditions,salesOrders,warehouse,auctions,returnables}/*.ts',
    './personalizaciones.ts',
    '!**/*.test.ts',
    '!**/resource.ts',
  ],
  { eager: true },
)
// The first asks another server with headers of its own, which the browser tests check; only the stand-in knows the other.
const { callInfoApp, callIsStandIn, ...operations }: Operations = Object.assign({}, ...Object.values(modules))

/**
 * Result type names, the last element of a procedure row. A row reads: function, arguments,
 * procedure, expected parameters, type. For callBusquedaArticuloPalet with the arguments filter, 1
 * and 2, busquedaArticulo sends Filtro, FechaEntorno, Id_GrupoEmpresarial 1 and Id_Empresa 2 and
 * names this type, and the row expects just that. Keys are written as the code sends them: Filtro
 * there, but filtro for callBusquedaPedidoEnFirme.
 */
const ARTICULO = 'Comun.ArticuloJSON'
const CLIENTE = 'Comun.ClienteJSON'
/**
 * Both rows of this type call callFetchBrokerPerClient. Without an argument it is expected to send
 * 0 for the client, null for the date and empty texts for the rest.
 */
const CORREDOR = 'Agro.Alhondigas.CorredorJSON'
/**
 * Shared by three rows, two of which call the same function. With the line ids [1, 2] it is
 * expected to send the text '1,2'; without an argument it sends an empty text for the ids and null
 * for both dates, and leaves no key out.
 */
const PARADA = 'Produccion.LineaProduccionPeriodoInactividadJSON'
/**
 * The three rows of this type all send the value 7, under IdANS, IdArticulo or IdPartida. The
 * value alone would not show a mix-up between them, so the key and the procedure have to be right
 * too.
 */
const EXISTENCIA = 'Almacen.AcumuladoExistenciasJSON'
/**
 * The rows of this type that have idsGrupoEmpresarial expect the number 1, whereas
 * callLoteLineaXIdGrupoEmpresarial is expected to send the text '1'. A row records the kind of
 * value as well as the value.
 */
const UBICACION = 'Almacen.UbicacionJSON'
/**
 * Goes in as text and is expected unchanged. NOW serves where a function reads the clock:
 * callBusquedaFormulacion calls new Date() for FechaEntorno, and its row can name a fixed value
 * only if the clock stands at NOW during the test. Where NOW is an argument, as for
 * callFetchActiveProductionLineStops, it is passed on like other text.
 */
const DAY = '2025-01-02'
/**
 * Handed through unchanged in the rows that use it. Functions that build the search text
 * themselves have rows with other values: callUbicacionByBarcode turns '30' into 'barcode:30', and
 * callPedidoVenta turns '000007' into 'Ids:000007' with its leading zeros, which a detour through
 * a number would lose.
 */
const filter = 'q:a'

// prettier-ignore
const procedures: Contract['procedures'] = [
  ['callFetchAvailableWorkEnvironmentOperations', [7], 'APPTILLORA_ObtenerOperacionesEntornoTrabajoXUsuario', { IdUsuario: 7 }, 'OperacionJSON'],
  ['callFetchAccessibleEnterpriseGroups', [{ accessibleEnvironmentId: 1 }], 'APPTILLORA_GruposEmpresarialesXEntornoAccesible', { IdEntornoAccesible: 1, Filtro: '' }, 'GrupoEmpresarialJSON'],
  ['callFetchAccessibleCompanies', [{ accessibleEnvironmentId: 1, enterpriseGroupId: 2, filter }], 'APPTILLORA_EmpresasXEntornoAccesible', { IdEntornoAccesible: 1, IdGrupoEmpresarial: 2, Filtro: filter }, 'EmpresaJSON'],
  ['callFetchAccessibleCenters', [{ accessibleEnvironmentId: 1, enterpriseGroupId: 2, companyId: 3 }], 'APPTILLORA_CentrosXEntornoAccesible', { IdEntornoAccesible: 1, IdGrupoEmpresarial: 2, IdEmpresa: 3, Filtro: '' }, 'CentroJSON'],
  ['callFetchAccessibleWarehouses', [{ enterpriseGroupId: 1, userId: 2 }], 'APPTILLORA_AlmacenesXGrupoEmpresarial', { IdGrupoEmpresarial: 1, IdUsuario: 2, Filtro: '' }, 'AlmacenJSON'],

  ['callFetchCountries', [{ filter }], 'APPTILLORA_Paises', { filtro: filter }, 'Comun.PaisJSON'],
  ['callDireccionesXidSujeto', [filter, 7], 'APPTILLORA_DireccionesXidSujeto', { filtro: filter, idSujeto: 7 }, 'DireccionJSON'],
  ['callFetchWarehousesForEnterpriseGroupsAndLocations', [{ filter, enterpriseGroupIds: [1, 2], locationIds: [3, 4] }], 'APPTILLORA_AlmacenesXIdGrupoEmpresarialXUbicacion', { filtro: filter, idsGrupoEmpresarial: '1,2', idsUbicacion: '3,4' }, 'AlmacenJSON'],
  ['callFetchWarehousesForEnterpriseGroupsAndLocations', [], 'APPTILLORA_AlmacenesXIdGrupoEmpresarialXUbicacion', { filtro: '', idsGrupoEmpresarial: '', idsUbicacion: '' }, 'AlmacenJSON'],
  ['GetANSExistences', [7], 'APPTRAZABILIDAD_AcumuladoExistenciasXAnsDetalle', { IdANS: 7 }, EXISTENCIA],
  ['GetItemsExistences', [7], 'APPTRAZABILIDAD_AcumuladoExistenciasXArticuloDetalle', { IdArticulo: 7 }, EXISTENCIA],
  ['GetBatchExistences', [7], 'APPTRAZABILIDAD_AcumuladoExistenciasXPartidaDetalle', { IdPartida: 7 }, EXISTENCIA],
  ['callReservasXIdUnidadLogistica', [7], 'APPTRAZABILIDAD_ReservasXIdUnidadLogistica', { IdUL: 7 }, 'Almacen.UnidadContenedoraReservaJSON'],
  ['callUbicacionByBarcode', ['30'], 'APPTILLORA_Ubicaciones', { filtro: 'barcode:30' }, UBICACION],
  ['callUbicacionesXAlmacen', [filter, 1], 'APPTILLORA_UbicacionesXIdGrupoEmpresarialXAlmacen', { filtro: filter, idsGrupoEmpresarial: 1, idsAlmacen: '' }, UBICACION],
  ['callPickDestinations', [filter, 1], 'APPTILLORA_UbicacionesXIdGrupoEmpresarial', { filtro: filter, idsGrupoEmpresarial: 1 }, UBICACION],
  ['callAlbaranCompra', ['000007'], 'APPTILLORA_AlbaranesCompra', { filtro: 'Ids:000007' }, 'Compras.AlbaranCompraJSON'],
  ['callPedidoVenta', ['000007'], 'APPTILLORA_PedidosVenta', { filtro: 'Ids:000007' }, 'Ventas.PedidoVentaJSON'],
  ['callListaDeUbicaciones', [7, 1], 'APPTILLORA_ListaDeUbicaciones', { idDocumento: 7, tipoDocumento: 1 }, 'Almacen.ListaDeUbicacionesJSON'],
  ['callListaDeUbicacionesParaRecoleccion', [7, 2], 'APPTILLORA_ListaDeUbicacionesParaRecoleccion', { id: 7, tipoDocumento: 2 }, 'Almacen.ListaDeUbicacionesParaRecoleccionJSON'],
  ['callOrdenCargaPendienteEnOtroCentro', [7], 'APPTILLORA_OrdenCargaPendienteEnOtroCentro', { idOrden: 7 }, 'Almacen.ExpedicionJSON'],
  ['callAlbaranesVentaXNumerosSerie', [[11, 12]], 'APPTILLORA_AlbaranesVentaXNumerosSerie', { idsNumerosSerie: '11,12' }, 'Compras.AlbaranVentaJSON'],
  ['callAlbaranesVentaXOrdenCarga', [7], 'APPTILLORA_AlbaranesVentaXOrdenCarga', { Id_OrdenCarga: 7 }, 'Compras.AlbaranVentaJSON'],
  ['callDocumentoExpedicionCMRXAlbaran', [7], 'APPTILLORA_DocumentoExpedicionCMRXAlbaran', { Id_AlbaranVenta: 7 }, 'Compras.DocumentacionExpedicionJSON'],
  ['callDireccionesParaCMR', [21], 'APPTILLORA_Direcciones', { filtro: 'Id:21', Id_Cliente: '0' }, 'DireccionJSON'],
  ['callFetchClientTypes', [{ filter, enterpriseGroupIds: [1, 2] }], 'APPTILLORA_TiposCliente', { filtro: filter, idsGrupoEmpresarial: '1,2' }, 'Comun.TipoClienteJSON'],
  ['callTrabajadorXTarjeta', ['7101'], 'ObtenerTrabajadorXTarjetaAsociadaRFIDNFC', { CodigoTarjeta: '7101' }, 'TrabajadorJSON'],
  ['callArticuloMateriaPrimaLeerXFiltro', [1, 'nav'], 'APPTILLORA_ArticuloMateriaPrimaLeerXFiltro', { IdGrupoEmpresarial: 1, CadenaFiltro: 'nav' }, 'Comun.ArticuloJSON'],
  ['callTrabajadoresAFecha', ['code:7', DAY, 1, 'A'], 'APPTRAZABILIDAD_TrabajadorElementoProduccionAFecha', { filtro: 'code:7', Momento: DAY, idGrupoEmpresarial: 1, PrefijoTrabajadores: 'A' }, 'TrabajadorJSON'],
  ['callFetchProductionPriorityEntity', [{ filter: 'tipo:2' }], 'APPTILLORA_PrioridadesProduccionPorTipoEntidad', { filtro: 'tipo:2' }, 'Produccion.PrioridadProduccionPorTipoEntidadJSON'],
  ['callFetchActiveProductionLineStops', [{ productionLineIds: [1, 2], startDate: DAY, endDate: NOW }], 'APPTILLORA_LineaProduccionPeriodosInactividadActivos', { idsLineasProduccion: '1,2', fechaInicio: DAY, fechaFin: NOW }, PARADA],
  ['callFetchActiveProductionLineStops', [], 'APPTILLORA_LineaProduccionPeriodosInactividadActivos', { idsLineasProduccion: '', fechaInicio: null, fechaFin: null }, PARADA],
  ['callFetchActiveProductionLineStopsForWorkingDate', [7, '02/01/2025'], 'APPTILLORA_LineaProduccionPeriodosInactividadActivosXJornada', { idLineaProduccion: 7, fechaJornada: '02/01/2025' }, PARADA],
  ['callFetchProductionLineStopsReasons', [], 'APPTILLORA_LineaProduccionMotivoParada', { filtro: '' }, 'Produccion.LineaProduccionMotivoParadaJSON'],
  ['callFetchCommonPackagingSalesOrders', [7, 8], 'APPTILLORA_ConfeccionesHabitualesPedidosVenta', { id_Cliente: 7, idEmpresa: 8, fechaComprobacionBloqueos: NOW }, 'ConfeccionHabitualPedidosJSON'],
  ['callObtenerPedidoVentaFecha', [{ fechaInicio: DAY, referencia: null }, 1, 2, 3], 'APPTILLORA_ObtenerPedidoVentaFecha', { fechaInicio: DAY, referencia: null, idCentro: 1, idEmpresa: 2, idSujetoVendedor: 3 }, 'Ventas.PedidoVentaJSON'],
  ['callLineasPedidoVentaAPPPedidos', ['Id:7', DAY, DAY], 'APPTILLORA_LineasPedidoVentaAPPPedidos', { filtro: 'Id:7', fechaInicio: DAY, fechaFin: DAY }, 'Ventas.LineaPedidoVentaJSON'],
  ['callDivisas', [], 'APPTILLORA_Divisas', {}, 'Comun.DivisaJSON'],
  ['callConfeccionXIdClienteXIdEmpresa', [filter, 1, 2, 3], 'APPTILLORA_ConfeccionXIdClienteXIdEmpresa', { filtro: filter, idCliente: 1, idArticulo: 2, idEmpresa: 3, fechaComprobacionBloqueos: NOW }, 'Comun.ConfeccionJSON'],
  ['callLoteLineaXIdGrupoEmpresarial', [filter, 1], 'APPTILLORA_LoteLineaXIdGrupoEmpresarial', { filtro: filter, idsGrupoEmpresarial: '1' }, 'Almacen.LoteJSON'],

  ['callFetchArticlesPerItem', [{ filter, user: 'ana', idCompany: 1, date: DAY }], 'APPTILLORA_ArticulosVentaPDA', { filtro: filter, usuario: 'ana', idEmpresa: 1, fecha: DAY }, ARTICULO],
  ['callFetchArticlesPackaging', [{ filter, date: DAY, idsBusinessGroup: 1, idCompany: 2 }], 'APPTILLORA_BusquedaArticuloEnvase', { filtro: filter, FechaEntorno: DAY, Id_GrupoEmpresarial: 1, Id_Empresa: 2 }, ARTICULO],
  ['callFetchArticlesPackaging', [], 'APPTILLORA_BusquedaArticuloEnvase', { filtro: '', FechaEntorno: null, Id_GrupoEmpresarial: 0, Id_Empresa: 0 }, ARTICULO],
  ['callFetchBatchPerItem', [{ filter, idWarehouse: 2, idSale: 3, allowSellMultipleItemsMultipleSales: 1, idArticle: 4 }], 'APPTILLORA_PartidasPdtesVenta', { filtro: filter, idAlmacen: 2, idVenta: 3, PermitirVenderPartidasMultiplesVentas: 1, idArticulo: 4 }, 'PartidaJSON'],
  ['callFetchBrokerPerClient', [{ filter, idsBusinessGroup: '1', user: 'ana', customerId: 2, date: DAY }], 'APPTILLORA_CorredoresXIdGrupoEmpresarialActividad', { filtro: filter, idsGrupoEmpresarial: '1', usuario: 'ana', idCliente: 2, fecha: DAY }, CORREDOR],
  ['callFetchBrokerPerClient', [], 'APPTILLORA_CorredoresXIdGrupoEmpresarialActividad', { filtro: '', idsGrupoEmpresarial: '', usuario: '', idCliente: 0, fecha: null }, CORREDOR],
  ['callFetchClientPerBrocker', [{ filter, idsBusinessGroup: '4', user: 'ana', idBroker: 2, idCompany: 3, date: DAY, customization: 1 }], 'APPTILLORA_ClientesSubastasXIdGrupoEmpresarialActividad', { filtro: filter, idsGrupoEmpresarial: '4', usuario: 'ana', idCorredor: 2, idEmpresa: 3, fecha: DAY, personalizacionExt069: 1 }, CLIENTE],
  ['callCausasSinVender', [1], 'APPTILLORA_CausasSVXIdGrupoEmpresarial', { idsGrupoEmpresarial: 1 }, 'Agro.Alhondigas.CausaSinVenderJSON'],
  ['callPreciosVenta', [1, 2], 'APPTILLORA_PreciosVenta', { idVenta: 1, idArticulo: 2 }, 'Agro.Alhondigas.CorteSubastaJSON'],
  ['callCortesSubasta', [filter, 1], 'APPTILLORA_CortesSubastaXIdGrupoEmpresarial', { filtro: filter, idsGrupoEmpresarial: 1 }, 'Agro.Alhondigas.CorteSubastaGenericoJSON'],
  ['callBusquedaPedidoEnFirme', [filter, 1, 2], 'APPTILLORA_BusquedaPedidoVentaClienteEnFirme', { filtro: filter, Id_Centro: 1, Id_Cliente: 2 }, 'Ventas.PedidoVentaJSON'],
  ['callBusquedaConfeccionCliente', [filter, 1, 2, 3, 4], 'APPTILLORA_BusquedaConfeccionCliente', { Filtro: filter, Id_GrupoEmpresarial: 1, Id_Cliente: 2, Id_Articulo: 3, Id_Envase: 4 }, 'Comun.ConfeccionJSON'],
  ['callBusquedaArticuloEnvase', [filter, 1, 2], 'APPTILLORA_BusquedaArticuloEnvase', { Filtro: filter, FechaEntorno: NOW, Id_GrupoEmpresarial: 1, Id_Empresa: 2 }, ARTICULO],
  ['callBusquedaArticuloPalet', [filter, 1, 2], 'APPTILLORA_BusquedaArticuloPalet', { Filtro: filter, FechaEntorno: NOW, Id_GrupoEmpresarial: 1, Id_Empresa: 2 }, ARTICULO],
  ['callBusquedaFormulacion', [filter, 1, 2], 'APPTILLORA_BusquedaFormulacionArticulo', { Filtro: filter, FechaEntorno: NOW, Id_Empresa: 1, Id_Envase: 2 }, 'Produccion.ArticuloFormulacionJSON'],
  ['callPedidosRetornables', ['02/01/2025', '', null, 1], 'APPTILLORA_PedidosArticulosRetornablesXFechaXCuenta', { Fecha: '02/01/2025', cuenta: '', tipoCuenta: null, idCentro: 1 }, 'Almacen.PedidoArticuloRetornableJSON'],
  ['callMovimientosRetornables', ['02/01/2025', 'R1', 0, 1], 'APPTILLORA_MovimientosArticulosRetornablesXFechaXCuenta', { Fecha: '02/01/2025', cuenta: 'R1', tipoCuenta: 0, idCentro: 1 }, 'Almacen.MovimientoArticRetornablesJSON'],
  ['callCuentasRetornables', ['count:a', 2, 1], 'APPTILLORA_CuentasInventarioRetornableXTipoCuentaXEmpresa', { filtro: 'count:a', TipoCuenta: 2, idGrupoEmpresarial: 1 }, 'Almacen.CuentaInventarioRetornableJSON'],
  ['callArticulosRetornables', [filter, 1], 'APPTILLORA_ArticulosRetornablesXFiltroXTipoMovimientoXEmpresa', { filtro: filter, tipoMovimiento: -1, idGrupoEmpresarial: 1 }, ARTICULO],
  ['callFetchSalesWithoutBlocking', [{ filter, auctionCenter: 1, idCampanya: 2 }], 'APPTILLORA_VentasXCentroSubastaXCampanya', { filtro: filter, idCentroSubasta: 1, idCampanya: 2 }, 'Agro.Alhondigas.VentaJSON'],
  ['callFetchListinsByBatch', [{ saleId: 1, batchId: 2 }], 'APPTILLORA_PartidasEnUsoxVenta', { idVenta: 1, idPartida: 2 }, 'Agro.Alhondigas.ListinVentaJSON'],
]

/**
 * What both rows of callGetSalesListingValidation expect. The arguments 1 to 4 arrive as text, and
 * the zeros for precio and idCliente are sent and not dropped as empty. There are seven arguments
 * but six keys: the two rows differ in the seventh, 0 or an empty text, and neither value is
 * expected to add a key.
 */
const listing = {
  idCentroSubasta: '1',
  idVenta: '2',
  idVendedor: '3',
  idArticulo: '4',
  precio: '0',
  idCliente: '0',
}

/**
 * A row reads: function, arguments, expected query. Values are expected as text, so
 * applicationType 5 becomes '5' and 0 becomes '0'. An empty text still goes out, as for
 * callArticlesRawMaterialList, but null leaves its key out: callGetCarrier with null expects no
 * query at all. An array gets a key ending in brackets, so [7] is sent as 'parametrosJSON[]' with
 * '7'. The Date in the last row is expected in the form of NOW.
 */
const queries: Contract['queries'] = [
  ['callProcessesAccessibility', [{ applicationType: 5, language: null }], { tipoAplicacionCliente: '5' }],
  ['callEjecurarAccionPersonalizada', [{}, [7]], { 'parametrosJSON[]': '7' }],
  ['callProductionLineListAuthorized', [], {}],
  ['callArticlesRawMaterialList', [''], { filtroBusqueda: '' }],
  ['callRecalculateCurrentAndPreviousDays', [0, DAY], { idLineaProduccion: '0', fechaJornada: DAY }],
  ['callGetCarrier', [null], {}],
  ['callGetSalesListingValidation', [1, 2, 3, 4, 0, 0, 0], listing],
  ['callGetSalesListingValidation', [1, 2, 3, 4, 0, 0, ''], listing],
  ['callCreateReturnableItemMovementFromOrder', [[], new Date(NOW), null], { selectedArrivalDate: NOW }],
]

/**
 * Gets the operations without the two that were taken out above. The result is kept because its
 * answer has to be set before the tests run.
 */
const erp = testContract(operations, { endpoints, procedures, queries })

// The sign-in's two calls refuse the usual empty reply.
const replies: Record<string, unknown> = {
  '/api/Login/Authenticate': 'token',
  '/api/apps/ObtenerEntornoUsuario': { EntornoDeTrabajo: {} },
}
beforeEach(() => {
  // The path must match a key of replies exactly, including letter case. Any other path gets an
  // empty list, a fresh one per request, so nothing that a function does to its reply can reach
  // the next one.
  erp.answer = ({ path }) => replies[path] ?? []
})
