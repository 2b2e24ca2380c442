import type {
  LineaProduccionArticuloUtilizado,
  NuevoArticuloUtilizado,
  PartidaEntrada,
} from '@tillora/common/production/materiaPrima'
import { parametrosSP, type Fecha } from '@tillora/common/respuesta'
import type { Articulo } from '@tillora/common/traceability/articulo'
import { ApiModule, asList, resource } from '@/js/services/api'
import type { Once } from '@/js/services/once'
import { callExecuteSPERP } from '@/js/services/procedures'

const { get, post, del } = resource(ApiModule.Production)

export const callPartidasInList = () => asList(get<PartidaEntrada[]>('/PartidasEntrada'))

export const callPartidaCodeSearch = (cadenaSerieNumero: string) =>
  asList(get<PartidaEntrada[]>('/ObtenerPartidaEntradaPorSerieNumero', { cadenaSerieNumero }))

/** The empty text lists them all. */
export const callArticlesRawMaterialList = (filtroBusqueda = '') =>
  asList(get<Articulo[]>('/ArticulosMateriaPrima', { filtroBusqueda }))

export const callArticuloMateriaPrimaLeerXFiltro = (IdGrupoEmpresarial: number, CadenaFiltro: string) =>
  callExecuteSPERP<Articulo>(
    'APPTILLORA_ArticuloMateriaPrimaLeerXFiltro',
    parametrosSP({ IdGrupoEmpresarial, CadenaFiltro }),
    'Comun.ArticuloJSON',
  )

export const callProductionLineArticleUsed = (idLineaProduccion: number, fechaMomento: Fecha | null) =>
  asList(
    get<LineaProduccionArticuloUtilizado[]>('/LineaProduccionArticuloUtilizadoXFechaXLinea', {
      idLineaProduccion,
      fechaMomento,
    }),
  )

export const callCreateNewProductionLineArticleUsed = (records: NuevoArticuloUtilizado[]) =>
  post<Once<object | null>>('/LineaProduccionArticuloUtilizado', {}, records)

export const callRemoveProductionLineArticleUsed = (records: LineaProduccionArticuloUtilizado[]) =>
  del<unknown>('/LineaProduccionArticuloUtilizado', {}, records)
