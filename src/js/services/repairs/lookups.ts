import type { ActividadProduccion } from '@tillora/common/production/presencia'
import type {
  ArticuloNumeroSerie,
  ClienteReparacion,
  ExistenciaReparacion,
} from '@tillora/common/reparaciones'
import { parametrosSP } from '@tillora/common/respuesta'
import type { Trabajador } from '@tillora/common/sujetos'
import type { Articulo } from '@tillora/common/traceability/articulo'
import { callExecuteSPERP } from '@/js/services/procedures'

interface GroupSearch {
  filter?: string
  enterpriseGroupId: number
}

export const callFetchWorkerByUsername = (NombreUsuario: string, IdGrupoEmpresarial: number) =>
  callExecuteSPERP<Trabajador>(
    'APPReparaciones_ObtenerTrabajadorXUsuario',
    parametrosSP({ NombreUsuario, IdGrupoEmpresarial }),
    'TrabajadorJSON',
  )

export const callFetchClients = ({ filter = '', enterpriseGroupId }: GroupSearch) =>
  callExecuteSPERP<ClienteReparacion>(
    'APPReparaciones_ObtenerClientesXGrupoEmpresarial',
    parametrosSP({ Filtro: filter, IdGrupoEmpresarial: enterpriseGroupId }),
    'Comun.ClienteJSON',
  )

export const callFetchProductionActivities = ({ filter = '', enterpriseGroupId }: GroupSearch) =>
  callExecuteSPERP<ActividadProduccion>(
    'APPReparaciones_ObtenerActividadesProduccion',
    parametrosSP({ Filtro: filter, IdGrupoEmpresarial: enterpriseGroupId }),
    'ActividadProduccionJSON',
  )

/** 0 stands for all warehouses, or all groups. */
export const callFetchAccumulatedStock = ({ filter = '', warehouseId = 0, enterpriseGroupId = 0 }) =>
  callExecuteSPERP<ExistenciaReparacion>(
    'APPReparaciones_ObtenerAcumuladoExistencias',
    parametrosSP({ Filtro: filter, IdAlmacen: warehouseId, IdGrupoEmpresarial: enterpriseGroupId }),
    'Almacen.AcumuladoExistenciasJSON',
  )

export const callFetchArticlesWithSerialNumberRequestByComponent = (
  search: GroupSearch & { userId: number; component: number },
) =>
  callExecuteSPERP<Articulo>(
    'APPTILLORA_ArticulosConPeticionNumeroSerieXComponente',
    parametrosSP({
      idUsuario: search.userId,
      idGrupoEmpresarial: search.enterpriseGroupId,
      componente: search.component,
      filtro: search.filter ?? null,
    }),
    'Comun.ArticuloJSON',
  )

export const callFetchArticleSerialNumberByArticleAndSerialNumber = (search: {
  articleId?: number
  serialNumber: string
}) =>
  callExecuteSPERP<ArticuloNumeroSerie>(
    'APPTILLORA_ArticuloNumeroSerieXArticuloXNS',
    parametrosSP({ idArticulo: search.articleId ?? null, numeroSerie: search.serialNumber }),
    'Almacen.UnidadContenedoraJSON',
  )

export const callFetchSerialNumbersByClient = (search: {
  clientId: number
  articleId?: number
  date?: string
  serialNumber?: string
}) =>
  callExecuteSPERP<ArticuloNumeroSerie>(
    'APPTILLORA_ObtenerNumerosSerieCliente',
    parametrosSP({
      idCliente: search.clientId,
      idArticulo: search.articleId ?? null,
      fechaConsulta: search.date ?? null,
      numeroSerie: search.serialNumber ?? null,
    }),
    'Almacen.UnidadContenedoraJSON',
  )
