import type { Entidad } from '@tillora/common/entidad'
import type { Entorno } from '@tillora/common/entorno'
import { WorkEnvironmentOperations } from '@tillora/common/enums'
import { t } from '@/js/i18n'
import {
  callFetchAccessibleCenters,
  callFetchAccessibleCompanies,
  callFetchAccessibleEnterpriseGroups,
  callFetchAccessibleWarehouses,
} from '@/js/services/shell/workEnvironment'

export const LEVELS = ['GrupoEmpresarial', 'Empresa', 'Centro', 'Almacen'] as const
export type Level = (typeof LEVELS)[number]
export type Choice = Record<Level, Entidad | null>

export const PARENT: Partial<Record<Level, Level>> = {
  Empresa: 'GrupoEmpresarial',
  Centro: 'Empresa',
  Almacen: 'GrupoEmpresarial',
}

export const OPERATION = {
  GrupoEmpresarial: WorkEnvironmentOperations.ENTERPRISE_GROUP,
  Empresa: WorkEnvironmentOperations.COMPANY,
  Centro: WorkEnvironmentOperations.CENTER,
  Almacen: WorkEnvironmentOperations.WAREHOUSE,
}

/** The records of a level below what is chosen. No request while a level above it is missing. */
export async function lookUp(level: Level, entorno: Entorno, above: Choice, filter = '') {
  const user = {
    accessibleEnvironmentId: entorno.EntornoAccesible.Id,
    userId: entorno.EntornoDeTrabajo.Usuario.Id,
    filter,
  }
  if (level === 'GrupoEmpresarial') return callFetchAccessibleEnterpriseGroups(user)
  if (!above.GrupoEmpresarial) return
  const group = { ...user, enterpriseGroupId: above.GrupoEmpresarial.Id }
  if (level === 'Empresa') return callFetchAccessibleCompanies(group)
  if (level === 'Almacen') return callFetchAccessibleWarehouses(group)
  if (above.Empresa) return callFetchAccessibleCenters({ ...group, companyId: above.Empresa.Id })
}

export const levelTexts = () => ({
  GrupoEmpresarial: {
    title: t('common.businessGroup'),
    searchText: t('searchEntity.enterpriseGroup.searchText'),
    searchCancellationText: t('searchEntity.enterpriseGroup.searchCancellationText'),
    searchNotFoundText: t('searchEntity.enterpriseGroup.searchNotFoundText'),
  },
  Empresa: {
    title: t('common.company'),
    searchText: t('searchEntity.company.searchText'),
    searchCancellationText: t('searchEntity.company.searchCancellationText'),
    searchNotFoundText: t('searchEntity.company.searchNotFoundText'),
  },
  Centro: {
    title: t('common.center'),
    searchText: t('searchEntity.center.searchText'),
    searchCancellationText: t('searchEntity.center.searchCancellationText'),
    searchNotFoundText: t('searchEntity.center.searchNotFoundText'),
  },
  Almacen: {
    title: t('searchEntity.warehouse.title.workWarehouse'),
    searchText: t('searchEntity.warehouse.searchText'),
    searchCancellationText: t('searchEntity.warehouse.searchCancellationText'),
    searchNotFoundText: t('searchEntity.warehouse.searchNotFoundText'),
  },
})
