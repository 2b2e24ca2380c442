/*
 * Keeps a list of entities in step with the chosen entity type and lets the user change their
 * priorities. Setting `entityType` is what drives it: the list is loaded for that type along with
 * the priorities, and the selection is emptied. The priorities stay in the composable below, which
 * the texts are read from.
 */
import { findRecord } from '@tillora/common/entidad'
import { shallowRef, watch } from 'vue'
import { useLoadedList } from '@/composables/useLoadedList'
import type { CriterionEntity } from '@/js/productionPlanner/criteria'
import { fetchEntities, type EntityTypeData } from './priorityEntities'
import { useProductionPlannerPriority } from './useProductionPlannerPriority'

/** All the entities of one type with their priorities, or those of them that the user has picked. */
export function useManagePriorities() {
  // Wrapped in a function because `reload` is declared further down; it is looked up only when
  // called.
  const { loadPriorityForEntityType, askForPriority, priorityText } = useProductionPlannerPriority(
    (): unknown => reload(),
  )
  const entityType = shallowRef<EntityTypeData | null>(null)
  const selectedEntities = shallowRef<CriterionEntity[]>([])

  const { rows: entities, reload } = useLoadedList(
    async ({ read }, options) => {
      const type = entityType.value
      if (!type) return null
      // Both requests start together, and the rows are given only when both have ended, so that
      // the list does not come before its priorities.
      const [loaded] = await Promise.all([
        read(() => fetchEntities(type), options),
        loadPriorityForEntityType(type),
      ])
      return loaded
    },
    () => entityType.value,
  )
  // An entity must never be shown, or saved, under another type than its own.
  watch(entityType, () => (selectedEntities.value = []))

  async function changePriority(changed: CriterionEntity[], question: string) {
    // Nothing is reloaded after a cancelled question or when no priority differed.
    if (entityType.value && (await askForPriority(changed, entityType.value, question))) await reload()
  }

  return {
    entityType,
    entities,
    selectedEntities,
    reload,
    // An empty selection stands for no restriction, so all loaded entities pass.
    pickedOf: (loaded: CriterionEntity[]) =>
      loaded.filter(entity => !selectedEntities.value.length || findRecord(selectedEntities.value, entity)),
    getPriorityText: (entity: CriterionEntity) => priorityText(entity, entityType.value ?? undefined),
    // Members "12" and "Acme" give "12/Acme"; without a type the title is empty.
    getItemListTitle: (entity: CriterionEntity) =>
      entityType.value?.labelProperties.map(member => entity[member]).join('/') ?? '',
    changePriority,
  }
}
