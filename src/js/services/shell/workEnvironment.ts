import type {
  Almacen,
  Centro,
  Empresa,
  EntornoTrabajoSetRequest,
  GrupoEmpresarial,
  Operacion,
} from '@tillora/common/entorno'
import { parametrosSP, type Respuesta } from '@tillora/common/respuesta'
import { ApiModule, resource } from '@/js/services/api'
import { callExecuteSPERP } from '@/js/services/procedures'

interface Lookup {
  accessibleEnvironmentId: number
  enterpriseGroupId: number
  companyId: number
  userId: number
}
type LookupBy<Scope extends keyof Lookup> = Pick<Lookup, Scope> & { filter?: string }

export const callSetWorkEnvironment = (entorno: EntornoTrabajoSetRequest) =>
  resource(ApiModule.Apps).post<Respuesta>('/SetUserWorkEnvironment', undefined, entorno)

export const callFetchAvailableWorkEnvironmentOperations = (IdUsuario: number) =>
  callExecuteSPERP<Operacion>(
    'APPTILLORA_ObtenerOperacionesEntornoTrabajoXUsuario',
    parametrosSP({ IdUsuario }),
    'OperacionJSON',
  )

export const callFetchAccessibleEnterpriseGroups = (by: LookupBy<'accessibleEnvironmentId'>) =>
  callExecuteSPERP<GrupoEmpresarial>(
    'APPTILLORA_GruposEmpresarialesXEntornoAccesible',
    parametrosSP({ IdEntornoAccesible: by.accessibleEnvironmentId, Filtro: by.filter ?? '' }),
    'GrupoEmpresarialJSON',
  )

export const callFetchAccessibleCompanies = (by: LookupBy<'accessibleEnvironmentId' | 'enterpriseGroupId'>) =>
  callExecuteSPERP<Empresa>(
    'APPTILLORA_EmpresasXEntornoAccesible',
    parametrosSP({
      IdEntornoAccesible: by.accessibleEnvironmentId,
      IdGrupoEmpresarial: by.enterpriseGroupId,
      Filtro: by.filter ?? '',
    }),
    'EmpresaJSON',
  )

export const callFetchAccessibleCenters = (
  by: LookupBy<'accessibleEnvironmentId' | 'enterpriseGroupId' | 'companyId'>,
) =>
  callExecuteSPERP<Centro>(
    'APPTILLORA_CentrosXEntornoAccesible',
    parametrosSP({
      IdEntornoAccesible: by.accessibleEnvironmentId,
      IdGrupoEmpresarial: by.enterpriseGroupId,
      IdEmpresa: by.companyId,
      Filtro: by.filter ?? '',
    }),
    'CentroJSON',
  )

export const callFetchAccessibleWarehouses = (by: LookupBy<'enterpriseGroupId' | 'userId'>) =>
  callExecuteSPERP<Almacen>(
    'APPTILLORA_AlmacenesXGrupoEmpresarial',
    parametrosSP({ IdGrupoEmpresarial: by.enterpriseGroupId, IdUsuario: by.userId, Filtro: by.filter ?? '' }),
    'AlmacenJSON',
  )
