import { findRecord } from '@tillora/common/entidad'
import { computed, ref, shallowRef, watch } from 'vue'
import { useErpCall } from '@/composables/useErpCall'
import type { CriterionEntity } from '@/js/productionPlanner/criteria'
import { fetchEntities, type EntityTypeData } from './priorityEntities'
import { useProductionPlannerPriority } from './useProductionPlannerPriority'

/** All the entities of one type with their priorities, or those of them that the user has picked. */
export function useManagePriorities() {
  const { read } = useErpCall()
  const { loadPriorityForEntityType, askForPriority, priorityText } =
    useProductionPlannerPriority(updateEntityAndPriorityData)

  const entityType = shallowRef<EntityTypeData | null>(null)
  /** Undefined until they have been loaded. */
  const entityList = shallowRef<CriterionEntity[]>()
  const selectedEntities = shallowRef<CriterionEntity[]>([])
  const isLoadingEntities = ref(false)
  let latestLoad: symbol

  async function updateEntityAndPriorityData() {
    const type = entityType.value
    const turn = (latestLoad = Symbol())
    isLoadingEntities.value = !!type
    if (!type) return
    const [entities] = await Promise.all([
      read(() => fetchEntities(type), { background: true }),
      loadPriorityForEntityType(type),
    ])
    if (turn !== latestLoad) return
    isLoadingEntities.value = false
    if (entities) entityList.value = entities
  }

  // An entity must never be shown, or saved, under another type than its own.
  watch(entityType, () => {
    entityList.value = undefined
    selectedEntities.value = []
    void updateEntityAndPriorityData()
  })

  async function changePriority(entities: CriterionEntity[], question: string) {
    if (entityType.value && (await askForPriority(entities, entityType.value, question)))
      await updateEntityAndPriorityData()
  }

  return {
    entityType,
    entityList,
    selectedEntities,
    isLoadingEntities,
    loadedEntities: computed(() =>
      (entityList.value ?? []).filter(
        entity => !selectedEntities.value.length || findRecord(selectedEntities.value, entity),
      ),
    ),
    getPriorityText: (entity: CriterionEntity) => priorityText(entity, entityType.value ?? undefined),
    getItemListTitle: (entity: CriterionEntity) =>
      entityType.value?.labelProperties.map(member => entity[member]).join('/') ?? '',
    changePriority,
    updateEntityAndPriorityData,
  }
}
