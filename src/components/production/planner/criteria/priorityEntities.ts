/*
 * Holds what sets the prioritised entity types apart: the id sent with their priorities, the
 * members that make up their label, the order among equals and the request that fetches them.
 * fetchEntities runs the request of the type it is given and sorts the answer, so callers need no
 * case for a single type.
 */
import { TipoEntidadPrioridadProduccion } from '@tillora/common/enumsProduccion'
import type { CriterionEntity } from '@/js/productionPlanner/criteria'
import { callFetchClientTypes, callFetchCountries } from '@/js/services/masterData/lookups'
import { callFetchClientsXEnterpriseGroup } from '@/js/services/traceability/procedimientos/maestros'
import { entorno } from '@/js/stores/entorno'

type Member = 'Codigo' | 'Nombre' | 'NombreComun'

export interface EntityTypeData {
  Id: TipoEntidadPrioridadProduccion
  label: string
  labelProperties: Member[]
  /** Among those of equal priority. */
  orderBy: Member
  fetch: (filter: string) => Promise<CriterionEntity[]>
}

/**
 * Stops the request with an error when the environment, the level or its id is missing; an id of 0
 * counts as missing too.
 */
function idOf(level: 'GrupoEmpresarial' | 'Empresa') {
  const id = entorno()?.[level]?.Id
  if (!id) throw new Error(`The work environment has no ${level}`)
  return id
}

export const ENTITY_DATA = {
  clients: {
    Id: TipoEntidadPrioridadProduccion.Cliente,
    label: 'common.customer',
    labelProperties: ['Codigo', 'Nombre'],
    orderBy: 'Codigo',
    // The ids are read inside the function, at each fetch, so building this table needs no work
    // environment yet.
    fetch: filter =>
      callFetchClientsXEnterpriseGroup({
        filter,
        enterpriseGroupIds: [idOf('GrupoEmpresarial')],
        companyId: idOf('Empresa'),
      }),
  },
  countries: {
    Id: TipoEntidadPrioridadProduccion.Pais,
    label: 'planner.priority.country',
    labelProperties: ['NombreComun'],
    orderBy: 'NombreComun',
    fetch: filter => callFetchCountries({ filter }),
  },
  clientTypes: {
    Id: TipoEntidadPrioridadProduccion.TipoCliente,
    label: 'planner.criteria.clientTypes.placeholder',
    labelProperties: ['Codigo', 'Nombre'],
    orderBy: 'Codigo',
    fetch: filter => callFetchClientTypes({ filter, enterpriseGroupIds: [idOf('GrupoEmpresarial')] }),
  },
} satisfies Record<string, EntityTypeData>

/** Highest first. Those without one, or with 0, follow in the ERP's order. */
export const sortByPriorityThenProperty = (entities: CriterionEntity[], orderBy: Member) =>
  entities.sort((a, b) => {
    // With 0 against 5 this gives 1 - 0 = 1, which puts the 0 behind. Two without a priority give
    // 0, and as the sort is stable they keep their order.
    if (!a.Prioridad || !b.Prioridad) return Number(!a.Prioridad) - Number(!b.Prioridad)
    // Equal priorities differ by 0, which lets the text comparison decide; a missing text counts
    // as empty.
    return b.Prioridad - a.Prioridad || (a[orderBy] ?? '').localeCompare(b[orderBy] ?? '')
  })

/**
 * An empty text is passed on as it is, without the `q:` prefix. The fetched array itself is
 * sorted, not a copy.
 */
export const fetchEntities = async (type: EntityTypeData, text = '') =>
  sortByPriorityThenProperty(await type.fetch(text && `q:${text}`), type.orderBy)
