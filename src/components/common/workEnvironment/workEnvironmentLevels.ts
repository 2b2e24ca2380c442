/*
 * Describes the four levels of a work place: their order, which one hangs on which, the operation
 * that goes with each, and how their records are fetched. Picking, comparing and changing an
 * environment all go by these tables, so a new level has to be entered in each of them. `lookUp`
 * follows the same hierarchy as `PARENT`, but spells it out in its own conditions, and the two
 * must agree.
 */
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

/**
 * A parent stands before the levels that hang on it.
 */
export const LEVELS = ['GrupoEmpresarial', 'Empresa', 'Centro', 'Almacen'] as const
export type Level = (typeof LEVELS)[number]
export type Choice = Record<Level, Entidad | null>

/**
 * A missing level, a null and an id of 0 are all the same here, so no warehouse equals a warehouse
 * with id 0.
 */
export const isSamePlace = (one: Partial<Choice> | undefined, other: Partial<Choice>) =>
  LEVELS.every(level => (one?.[level]?.Id ?? 0) === (other[level]?.Id ?? 0))

/**
 * The warehouse hangs on the group and not on the centre: emptying the company also empties the
 * centre, but leaves the warehouse as it is.
 */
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
  // Undefined tells that nothing was asked, unlike an empty list, which is an answer.
  if (!above.GrupoEmpresarial) return
  const group = { ...user, enterpriseGroupId: above.GrupoEmpresarial.Id }
  if (level === 'Empresa') return callFetchAccessibleCompanies(group)
  if (level === 'Almacen') return callFetchAccessibleWarehouses(group)
  // Only the centre is left at this point. Without a company the function ends here and gives
  // undefined.
  if (above.Empresa) return callFetchAccessibleCenters({ ...group, companyId: above.Empresa.Id })
}

/**
 * A function, so that the texts are looked up at each call and not once at import.
 */
export const levelTexts = () => ({
  GrupoEmpresarial: {
    title: t('common.businessGroup'),
    searching: t('searchEntity.enterpriseGroup.searchText'),
    cancelled: t('searchEntity.enterpriseGroup.searchCancellationText'),
    notFound: t('searchEntity.enterpriseGroup.searchNotFoundText'),
  },
  Empresa: {
    title: t('common.company'),
    searching: t('searchEntity.company.searchText'),
    cancelled: t('searchEntity.company.searchCancellationText'),
    notFound: t('searchEntity.company.searchNotFoundText'),
  },
  Centro: {
    title: t('common.center'),
    searching: t('searchEntity.center.searchText'),
    cancelled: t('searchEntity.center.searchCancellationText'),
    notFound: t('searchEntity.center.searchNotFoundText'),
  },
  Almacen: {
    title: t('searchEntity.warehouse.title.workWarehouse'),
    searching: t('searchEntity.warehouse.searchText'),
    cancelled: t('searchEntity.warehouse.searchCancellationText'),
    notFound: t('searchEntity.warehouse.searchNotFoundText'),
  },
})
