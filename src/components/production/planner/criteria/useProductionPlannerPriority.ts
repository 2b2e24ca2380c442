import type { PrioridadProduccionPorTipoEntidad } from '@tillora/common/production/prioridad'
import { computed, shallowRef } from 'vue'
import { useErpCall, type ErpCall } from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { t } from '@/js/i18n'
import type { CriterionEntity } from '@/js/productionPlanner/criteria'
import {
  callFetchProductionPriorityEntity,
  callSaveProductionPriorityEntity,
} from '@/js/services/production/priorities'
import { writeAndTell } from '../plannerErp'
import { NO_VALUE } from '../plannerFormatters'
import { askPriority } from './askPriority'
import type { EntityTypeData } from './priorityEntities'

function tellSummary(done: number, total: number) {
  if (done === total) BkNotification.Toast(t('planner.priority.allChanged'))
  else
    BkNotification.Failure(
      t(done ? 'planner.priority.someChanged' : 'planner.priority.noneChanged', { done, total }),
    )
}

/** The ERP's priorities of the entity type that was loaded last, and changing them. */
export function useProductionPlannerPriority(reload?: () => unknown) {
  let loadedType: EntityTypeData | undefined
  const erp: ErpCall = useErpCall({
    subject: 'prioridad:all',
    reload: reload ?? (() => loadedType && loadPriorityForEntityType(loadedType)),
  })
  const priorityList = shallowRef<PrioridadProduccionPorTipoEntidad[]>([])
  const byEntity = computed(
    () => new Map(priorityList.value.map(record => [`${record.TipoEntidad}-${record.Entidad?.Id}`, record])),
  )
  const recordOf = (entity: CriterionEntity, type?: EntityTypeData) =>
    byEntity.value.get(`${type?.Id}-${entity.Id}`)

  async function loadPriorityForEntityType(type: EntityTypeData) {
    loadedType = type
    const records = await erp.read(() => callFetchProductionPriorityEntity({ filter: `tipo:${type.Id}` }), {
      background: true,
      latest: 'priorities',
    })
    if (records) priorityList.value = records
  }

  /** Gives whether the ERP may hold another priority now, so that the caller reloads. */
  const askForPriority = (entities: CriterionEntity[], type: EntityTypeData, text?: string) =>
    erp.operation(async steps => {
      const Prioridad = await askPriority('entity', text)
      if (Prioridad === undefined) return false
      const changed = entities.filter(entity => recordOf(entity, type)?.Prioridad !== Prioridad)
      const preloader = t('planner.priority.changing')
      const texts =
        changed.length === 1
          ? { preloader, done: t('planner.priority.changed'), failed: t('planner.priority.notChanged') }
          : { preloader }

      const save = async (Entidad: CriterionEntity) => {
        const change = { Id: recordOf(Entidad, type)?.Id, TipoEntidad: type.Id, Entidad, Prioridad }
        const outcome = await writeAndTell(steps, () => callSaveProductionPriorityEntity(change), texts)
        // The record may go into a proposal request as it is.
        if (outcome === 'done') Entidad.Prioridad = Prioridad
        return outcome
      }
      const outcomes = await Promise.all(changed.map(save))
      if (changed.length > 1)
        tellSummary(outcomes.filter(outcome => outcome === 'done').length, changed.length)
      return outcomes.some(outcome => outcome !== 'refused')
    })

  return {
    loadPriorityForEntityType,
    askForPriority,
    priorityText: (entity: CriterionEntity, type?: EntityTypeData) =>
      recordOf(entity, type)?.Prioridad ?? NO_VALUE,
  }
}
