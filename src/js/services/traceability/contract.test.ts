import { expect, it, vi } from 'vitest'
import { fakeErp } from '@/js/services/fakeErp'
import contract from './contract.txt?raw'

type Operation = (...args: unknown[]) => Promise<unknown>

const modules = import.meta.glob<Record<string, Operation>>(
  ['./**/*.ts', '!**/*.test.ts', '!./resources.ts'],
  { eager: true },
)
const operations: Record<string, Operation> = Object.assign({}, ...Object.values(modules))
const erp = fakeErp()

const endpoints = contract
  .split('\n\n')
  .slice(1)
  .flatMap(block => {
    const [root, ...rows] = block.trim().split('\n')
    return rows.map(row => {
      const [name = '', method, path, ...places] = row.split(' ')
      return { name, method, path: `${root}${path}`, places }
    })
  })

/** Arguments that all differ, and the request that they must give. */
function exampleOf(places: string[]) {
  const args: unknown[] = []
  const record: Record<string, string> = {}
  const query: Record<string, string> = {}
  let body: unknown
  for (const [i, place] of places.entries()) {
    const [key = '', sign, rest = ''] = place.split(/([=>:.])/)
    const text = `a ${i}&ñ`
    const list = [{ Id: i }]
    if (sign === '=') query[key] = rest
    else if (sign === '>') query[rest] = record[key] = text
    else {
      args.push(sign || key === 'BODY' ? list : text)
      if (key === 'BODY') body = sign ? { ...(body as object), [rest]: list } : list
      else query[key] = sign ? JSON.stringify(list) : text
    }
  }
  return { args: Object.keys(record).length ? [record] : args, query, body }
}

it.each(endpoints)('$name is $method $path', async ({ name, method, path, places }) => {
  const { args, query, body } = exampleOf(places)
  await operations[name]!(...args)
  expect(erp.requests).toEqual([{ method, path, query, body }])
})

const NOW = '2025-03-05T10:00:00.000Z'
const ARTICULO = 'Comun.ArticuloJSON'
const FAMILIA = 'Comun.FamiliaArticuloJSON'
const PALE = 'Almacen.UnidadContenedoraJSON'
const ORIGEN = 'Trazabilidad.VolcadosPorArticuloNumeroSerieJSON'

// prettier-ignore
const procedures: [string, unknown[], string, Record<string, unknown>, string][] = [
  ['FetchActivePalletsXPalletizingPoint', ['1,2'], 'APPTRAZABILIDAD_PalesActivosXPuntosPaletizado', { IdsPuntosPaletizado: '1,2' }, 'Trazabilidad.ElementoPaleEnProduccionJSON'],
  ['callUltimosArticuloNumeroSerieConfeccionados', [7, 1], 'APPTRAZABILIDAD_UltimosArticuloNumeroSerieConfeccionados', { idPuntoPaletizado: 7, numeroRegistrosMostrar: 1 }, PALE],
  ['callArticulosNumerosSerie', ['numeroserie:9'], 'APPTRAZABILIDAD_ArticulosNumerosSerie', { filtro: 'numeroserie:9', idsGrupoEmpresarial: '' }, PALE],
  ['callArticuloTieneFamiliaGenericaSinFormulacion', [7], 'APPTrazabilidad_ArticuloTieneFamiliaGenericaSinFormulacion', { Id_LineaPedidoVenta: 7 }, ARTICULO],
  ['callListaArticulosPrevistosFamiliaGenericaPedido', [7], 'APPTrazabilidad_ListaArticulosPrevistosFamiliaGenericaPedido', { Id_LineaPedidoVenta: 7 }, ARTICULO],
  ['callLeerClienteXPedidoVenta', [7], 'APPTillora_LeerClienteXPedidoVenta', { '@IdPedido': 7 }, 'Comun.ClienteJSON'],
  ['callArticulosElaboradosXLineaPedidoVenta', ['1,2'], 'APPTILLORA_ArticulosElaboradosXLineaPedidoVenta', { idLPV: '1,2' }, 'EnvasesConfeccionadosXLineaPedidoJSON'],
  ['callObtenerNumeroEtiquetasTrabajadorXEnvase', [7], 'APPTRAZABILIDAD_ObtenerNumeroEtiquetasTrabajadorXEnvase', { Id_Envase: 7 }, 'DatoComplementarioJSON'],
  ['callRegistrosActividadXArticuloElaborado', [7], 'APPTILLORA_RegistrosActividadXArticuloElaborado', { idArtElaborado: 7 }, 'Trazabilidad.ArticuloElaboradoRegistroActividadJSON'],
  ['callNumeroSerieOrigenXArticuloElaborado', [7, 8], 'APPTRAZABILIDAD_NumeroSerieOrigenXArticuloElaborado', { IdArticuloNumeroSerie: 7, IdPuntoPalet: 8 }, ORIGEN],
  ['callExistenciasXPaleParaJSON', ['9', 8], 'APPTRAZABILIDAD_ExistenciasXPaleParaJSON', { numeroSerie: '9', idArticuloConfeccionado: 8 }, ORIGEN],
  ['callVolcadosXPuntoPaletXArtConfSegunTiposFamilia', [7, 8], 'APPTRAZABILIDAD_VolcadosXPuntoPaletXArtConfSegunTiposFamilia', { idArticuloConfeccionado: 7, idPuntoPaletizado: 8, numeroDiasConsulta: 30 }, ORIGEN],
  ['callFamiliasArticuloXIdGrupoEmpresarialXArticulo', ['q:', 7], 'APPTILLORA_FamiliasArticuloXIdGrupoEmpresarialXArticulo', { filtro: 'q:', idsGrupoEmpresarial: 7, idsArticulo: '' }, FAMILIA],
  ['callFamiliasArticuloXFincaCultivoActivo', [7], 'APPTILLORA_FamiliasArticuloXFincaCultivoActivo', { idFinca: 7 }, FAMILIA],
  ['callArticulosXTipoArticulo', ['q:', 2, 7], 'APPTILLORA_ArticulosXTipoArticulo', { filtro: 'q:', tipoArticulo: 2, idEmpresa: 7, fecha: NOW, materiPrimaCheck: 0 }, ARTICULO],
  ['callMarcasXIdGrupoEmpresarial', ['q:', 7], 'APPTILLORA_MarcasXIdGrupoEmpresarial', { filtro: 'q:', idsGrupoEmpresarial: 7 }, 'Comun.MarcaJSON'],
  ['callFetchClientsXEnterpriseGroup', [{ enterpriseGroupIds: [1, 2], companyId: 7 }], 'APPTILLORA_ClientesXIdGrupoEmpresarial', { filtro: '', idsGrupoEmpresarial: '1,2', idEmpresa: 7, fechaComprobacionBloqueos: NOW, idSujetoVendedor: 0 }, 'Comun.ClienteJSON'],
  ['callConfeccionesXClientes', [0], 'APPTillora_ConfeccionesXClientes', { IdCliente: 0 }, 'Comun.ConfeccionJSON'],
  ['callUsuarioLineaProduccionXUsuario', ['ana'], 'APPTILLORA_UsuarioLineaProduccionXUsuario', { codigo: 'ana' }, 'Produccion.UsuarioLineaProduccionJSON'],
]

it.each(procedures)('%s runs its procedure', async (name, args, NombreSP, parametros, EntidadMapear) => {
  vi.setSystemTime(NOW)
  await operations[name]!(...args)
  const Parametros = Object.entries(parametros).map(([NombreParametro, Valor]) => ({
    NombreParametro,
    Valor,
  }))
  expect(erp.requests[0]?.body).toEqual({ Parametros, NombreSP, TipoRespuesta: 2, EntidadMapear })
})

it('leaves no operation out', () => {
  const tested = [...endpoints.map(({ name }) => name), ...procedures.map(([name]) => name)]
  expect(Object.keys(operations).sort()).toEqual(tested.sort())
})

it.each<[string, unknown[], object]>([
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
])('%s with %j sends %j', async (name, args, query) => {
  await operations[name]!(...args)
  expect(erp.requests[0]?.query).toEqual(query)
})
