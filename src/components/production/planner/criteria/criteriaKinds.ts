/*
 * Describes, for each criterion whose items the user searches, the texts of the search and the
 * members shown of a found record. Three of the criteria are also mapped to an entity type, which
 * says how their records are fetched; the fourth carries a fixed list as its source instead. The
 * descriptions are built by a function, so the texts are translated at each call and not once when
 * the module loads.
 */
import type { SearchKind } from '@/components/common/search/searchKind'
import { t } from '@/js/i18n'
import type { CriterionEntity, EntityCriteriaKey } from '@/js/productionPlanner/criteria'
import { ENTITY_DATA, type EntityTypeData } from './priorityEntities'

/**
 * Id 2 gives the code C002 and the name "Certificacion 2".
 */
const STATIC_CERTIFICATIONS = [1, 2, 3].map(Id => ({ Id, Codigo: `C00${Id}`, Nombre: `Certificacion ${Id}` }))

/**
 * Partial, since certifications have no entity type: a lookup by that key gives undefined, and
 * callers must allow for it.
 */
export const entityTypesByKey: Partial<Record<EntityCriteriaKey, EntityTypeData>> = {
  clientsPriority: ENTITY_DATA.clients,
  clientTypesPriority: ENTITY_DATA.clientTypes,
  destinationCountriesPriority: ENTITY_DATA.countries,
}

/** Kinds with an entity type get their source from the block, which also loads the priorities. */
export const criteriaKinds = (): Record<EntityCriteriaKey, SearchKind<CriterionEntity>> => ({
  clientsPriority: {
    placeholder: t('common.customer'),
    searching: t('planner.criteria.clients.searching'),
    cancelled: t('planner.filters.clients.cancelled'),
    notFound: t('planner.filters.clients.notFound'),
    row: [['Codigo', 'Nombre']],
  },
  clientTypesPriority: {
    placeholder: t('planner.criteria.clientTypes.placeholder'),
    searching: t('planner.criteria.clientTypes.searching'),
    cancelled: t('planner.criteria.clientTypes.cancelled'),
    notFound: t('planner.criteria.clientTypes.notFound'),
    shown: ['Nombre'],
  },
  destinationCountriesPriority: {
    placeholder: t('planner.criteria.countries.placeholder'),
    searching: t('planner.criteria.countries.searching'),
    cancelled: t('planner.criteria.countries.cancelled'),
    notFound: t('planner.criteria.countries.notFound'),
    shown: ['Codigo', 'NombreComun'],
    row: [['Codigo', 'NombreComun']],
  },
  certificationsPriority: {
    placeholder: t('planner.criteria.certifications.placeholder'),
    searching: t('planner.criteria.certifications.searching'),
    cancelled: t('planner.criteria.certifications.cancelled'),
    notFound: t('planner.criteria.certifications.notFound'),
    row: [['Codigo', 'Nombre']],
    source: STATIC_CERTIFICATIONS,
  },
})
