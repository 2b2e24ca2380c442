/*
 * Runs the shared contract test over the service functions of this folder and its subfolders. The
 * glob loads the modules, their exports are merged into one map from name to function, and
 * `testContract` receives that map with the endpoint list, read as raw text, and two tables of
 * expected requests. The tables name functions as strings, so renaming a function means editing
 * its row too. Exported names have to be unique across the modules, since in the merge a later one
 * replaces an earlier one.
 */
import { NOW, testContract, type Contract, type Operations } from '@/js/services/testContract'
import endpoints from './contract.txt?raw'

/**
 * Eager loading yields the modules themselves instead of functions that load them, so their
 * exports are there to merge at once. Test files are left out because importing them would
 * register their tests here, and `resources.ts` because it holds what the calls are built on, not
 * calls.
 */
const modules = import.meta.glob<Operations>(['./**/*.ts', '!**/*.test.ts', '!./resources.ts'], {
  eager: true,
})

/**
 * These type names end several of the procedure rows. A row gives the function, its arguments, the
 * procedure, the expected parameters and the type name. Parameters that the arguments don't supply
 * are values the function has to fill in: `callVolcadosXPuntoPaletXArtConfSegunTiposFamilia`
 * called with 7 and 8 must also send 30 as `numeroDiasConsulta`. Lists are expected as text, so
 * the ids 71 and 72 become '71,72'.
 */
const ARTICULO = 'Comun.ArticuloJSON'
const FAMILIA = 'Comun.FamiliaArticuloJSON'
const PALE = 'Almacen.UnidadContenedoraJSON'
const ORIGEN = 'Trazabilidad.VolcadosPorArticuloNumeroSerieJSON'

// prettier-ignore
const procedures: Contract['procedures'] = [
  ['FetchActivePalletsXPalletizingPoint', ['1,2'], 'APPTRAZABILIDAD_PalesActivosXPuntosPaletizado', { IdsPuntosPaletizado: '1,2' }, 'Trazabilidad.ElementoPaleEnProduccionJSON'],
  ['callUltimosArticuloNumeroSerieConfeccionados', [7, 1], 'APPTRAZABILIDAD_UltimosArticuloNumeroSerieConfeccionados', { idPuntoPaletizado: 7, numeroRegistrosMostrar: 1 }, PALE],
  ['callArticulosNumerosSerie', ['numeroserie:9'], 'APPTRAZABILIDAD_ArticulosNumerosSerie', { filtro: 'numeroserie:9', idsGrupoEmpresarial: '' }, PALE],
  ['callArticuloTieneFamiliaGenericaSinFormulacion', [7], 'APPTrazabilidad_ArticuloTieneFamiliaGenericaSinFormulacion', { Id_LineaPedidoVenta: 7 }, ARTICULO],
  ['callListaArticulosPrevistosFamiliaGenericaPedido', [7], 'APPTrazabilidad_ListaArticulosPrevistosFamiliaGenericaPedido', { Id_LineaPedidoVenta: 7 }, ARTICULO],
  ['callLeerClienteXPedidoVenta', [7], 'APPTillora_LeerClienteXPedidoVenta', { '@IdPedido': 7 }, 'Comun.ClienteJSON'],
  ['callArticulosElaboradosXLineaPedidoVenta', ['1,2'], 'APPTILLORA_ArticulosElaboradosXLineaPedidoVenta', { idLPV: '1,2' }, 'EnvasesConfeccionadosXLineaPedidoJSON'],
  ['callArticulosElaboradosXLineaProduccion', [7, 0, 2], 'APPTILLORA_ArticulosElaboradosXLineaProduccion', { idLineaProduccion: 7, asignados: 0, idUsuario: 2 }, 'Trazabilidad.ArticuloElaboradoJSON'],
  ['callPartidasXArticuloNumeroSerie', [7], 'APPTILLORA_PartidasXArticuloNumeroSerie', { idArticuloNumeroSerie: 7 }, 'PartidaJSON'],
  ['callPalesTotalesYFabricados', [7, 8], 'APPTRAZABILIDAD_PalesTotalesYFabricadosPedidosPlanificadosYPendientes', { idLineaProduccion: 7, idPuntoPaletizado: 8 }, 'Trazabilidad.PedidoPlanificadoParaPaletizadoJSON'],
  ['callLineasPedidoVentaParaParteYOrdenProduccion', ['2025/3/5', '2025/3/6'], 'APPTILLORA_LineasPedidoVentaParaParteYOrdenProduccion', { fechaSalidaDesde: '2025/3/5', fechaSalidaHasta: '2025/3/6' }, 'Trazabilidad.PedidoPlanificadoParaPaletizadoJSON'],
  ['callObtenerNumeroEtiquetasTrabajadorXEnvase', [7], 'APPTRAZABILIDAD_ObtenerNumeroEtiquetasTrabajadorXEnvase', { Id_Envase: 7 }, 'DatoComplementarioJSON'],
  ['callRegistrosActividadXArticuloElaborado', [7], 'APPTILLORA_RegistrosActividadXArticuloElaborado', { idArtElaborado: 7 }, 'Trazabilidad.ArticuloElaboradoRegistroActividadJSON'],
  ['callArticuloNumeroSerieXArticuloElaborado', ['9'], 'APPTILLORA_ArticuloNumeroSerieXArticuloElaborado', { codigoArticuloElaborado: '9' }, PALE],
  ['callNumeroSerieOrigenXArticuloElaborado', [7, 8], 'APPTRAZABILIDAD_NumeroSerieOrigenXArticuloElaborado', { IdArticuloNumeroSerie: 7, IdPuntoPalet: 8 }, ORIGEN],
  ['callExistenciasXPaleParaJSON', ['9', 8], 'APPTRAZABILIDAD_ExistenciasXPaleParaJSON', { numeroSerie: '9', idArticuloConfeccionado: 8 }, ORIGEN],
  ['callVolcadosXPuntoPaletXArtConfSegunTiposFamilia', [7, 8], 'APPTRAZABILIDAD_VolcadosXPuntoPaletXArtConfSegunTiposFamilia', { idArticuloConfeccionado: 7, idPuntoPaletizado: 8, numeroDiasConsulta: 30 }, ORIGEN],
  ['callFamiliasArticuloXIdGrupoEmpresarialXArticulo', ['q:', 7], 'APPTILLORA_FamiliasArticuloXIdGrupoEmpresarialXArticulo', { filtro: 'q:', idsGrupoEmpresarial: 7, idsArticulo: '' }, FAMILIA],
  ['callFamiliasArticuloXFincaCultivoActivo', [7], 'APPTILLORA_FamiliasArticuloXFincaCultivoActivo', { idFinca: 7 }, FAMILIA],
  ['callArticulosXTipoArticulo', ['q:', 2, 7], 'APPTILLORA_ArticulosXTipoArticulo', { filtro: 'q:', tipoArticulo: 2, idEmpresa: 7, fecha: NOW, materiPrimaCheck: 0 }, ARTICULO],
  ['callMarcasXIdGrupoEmpresarial', ['q:', 7], 'APPTILLORA_MarcasXIdGrupoEmpresarial', { filtro: 'q:', idsGrupoEmpresarial: 7 }, 'Comun.MarcaJSON'],
  ['callFetchClientsXEnterpriseGroup', [{ enterpriseGroupIds: [1, 2], companyId: 7 }], 'APPTILLORA_ClientesXIdGrupoEmpresarial', { filtro: '', idsGrupoEmpresarial: '1,2', idEmpresa: 7, fechaComprobacionBloqueos: NOW, idSujetoVendedor: 0 }, 'Comun.ClienteJSON'],
  ['callPartidasActivasXPuntoVolcado', [7], 'APPTILLORA_PartidasActivasXPuntoVolcado', { idPuntoVolcado: 7 }, 'PartidaJSON'],
  ['callFinalizarPartidasActivas', [[71, 72]], 'APPTILLORA_FinalizarPartidasActivas', { idsPartidas: '71,72' }, 'PartidaJSON'],
  ['callConfeccionesXClientes', [0], 'APPTillora_ConfeccionesXClientes', { IdCliente: 0 }, 'Comun.ConfeccionJSON'],
  ['callUsuarioLineaProduccionXUsuario', ['ana'], 'APPTILLORA_UsuarioLineaProduccionXUsuario', { codigo: 'ana' }, 'Produccion.UsuarioLineaProduccionJSON'],
]

/**
 * Expected queries for calls where a default, a conversion or an absent value shapes the result.
 * Values are strings, as in a URL. `callObtenerArticulos` without arguments must give `Id` '0', an
 * empty code and no `TipoArticulo`. The row with `{ id: undefined }` pins down that an explicit
 * undefined takes the default too, and the one with null that the key is then left out. A `Date`
 * built from `NOW` must come out as the same text, and a missing yield type as '0'.
 */
const queries: Contract['queries'] = [
  ['callObtenerArticulos', [], { Id: '0', CodigoArticulo: '' }],
  ['callObtenerFamiliasDeArticulos', [{ id: undefined }], { Id: '0', CodigoFamilia: '' }],
  ['callObtenerMarcas', [], { Id: '0', CodigoMarca: '' }],
  ['callObtenerEnvasesParaRecoleccion', [0, null], { Id: '0' }],
  [
    'callObteneElementoDeProduccionPorCodigoPartida',
    ['A'],
    { codigoPartida: 'A', obtenerExistencias: 'true' },
  ],
  ['callObteneElementoDeProduccionPorIdPartida', [7], { idPartida: '7', obtenerExistencias: 'true' }],
  [
    'callConsultaPartidasVolcadasSegunConsumo',
    [7, new Date(NOW)],
    { idPuntoPaletizado: '7', fechaHoraJornada: NOW },
  ],
  [
    'callObtenerRendimientosEstimadosLineasPedidosActivosDeXLineaProduccion',
    [{ productionLineId: 7 }],
    { idLineaProduccion: '7', tipoCalculoRendimiento: '0' },
  ],
]

// `Object.values` drops the file paths and `Object.assign` flattens the exports into one object,
// so a row finds its function by name, whichever module holds it.
testContract(Object.assign({}, ...Object.values(modules)), { endpoints, procedures, queries })
