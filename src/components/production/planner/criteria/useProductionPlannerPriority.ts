/*
 * Loads the priority records of an entity type, looks them up by entity, and saves a new priority
 * for several entities at once. A lookup works on the list loaded last, so
 * loadPriorityForEntityType has to run for a type before its priorities can be shown or compared.
 * Changing goes from the question through one save per entity to a single message about the
 * outcome.
 */
import type { PrioridadProduccionPorTipoEntidad } from '@tillora/common/production/prioridad'
import { computed, shallowRef } from 'vue'
import { byToast, useErpCall, type ErpCall } from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { t, withColon } from '@/js/i18n'
import type { CriterionEntity } from '@/js/productionPlanner/criteria'
import {
  callFetchProductionPriorityEntity,
  callSaveProductionPriorityEntity,
} from '@/js/services/production/priorities'
import { NO_VALUE } from '../plannerFormatters'
import { askPriority } from './askPriority'
import type { EntityTypeData } from './priorityEntities'

/**
 * With 3 of 3 done this is a toast; 2 of 3 and 0 of 3 are failures with different texts.
 */
function tellSummary(done: number, total: number) {
  if (done === total) BkNotification.Toast(t('planner.priority.allChanged'))
  else
    BkNotification.Failure(
      t(done ? 'planner.priority.someChanged' : 'planner.priority.noneChanged', { done, total }),
    )
}

/** The ERP's priorities of the entity type that was loaded last, and changing them. */
export function useProductionPlannerPriority(reload?: () => unknown) {
  // Remembered for the default `reload`, which does nothing until a first type has been asked for.
  let loadedType: EntityTypeData | undefined
  const erp: ErpCall = useErpCall({
    subject: 'prioridad:all',
    reload: reload ?? (() => loadedType && loadPriorityForEntityType(loadedType)),
  })
  const priorityList = shallowRef<PrioridadProduccionPorTipoEntidad[]>([])
  // The type is part of the key because ids of different types may coincide: type 1 with entity 7
  // is found under "1-7". Of two records with the same key the later one wins.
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
    // Without an answer the former list stays, rather than every priority vanishing.
    if (records) priorityList.value = records
  }

  /** Gives whether anything was sent, so that the caller reloads. */
  async function askForPriority(entities: CriterionEntity[], type: EntityTypeData, text?: string) {
    const Prioridad = await askPriority('entity', text)
    if (Prioridad === undefined) return false
    // Entities that already have this priority are not sent: with 5 typed, priorities 5, 3 and
    // none leave two to save.
    const changed = entities.filter(entity => recordOf(entity, type)?.Prioridad !== Prioridad)
    if (!changed.length) return false
    const preloader = t('planner.priority.changing')
    const isOne = changed.length === 1

    const done = await erp.operation(
      async steps => {
        async function save(Entidad: CriterionEntity) {
          const name = type.labelProperties.map(member => Entidad[member]).join('/')
          // The id of the present record goes along where there is one; an entity without a record
          // sends undefined.
          const change = { Id: recordOf(Entidad, type)?.Id, TipoEntidad: type.Id, Entidad, Prioridad }
          const saved = await steps.writeAction(() => callSaveProductionPriorityEntity(change), {
            what: `${withColon(name)} ${Prioridad}`,
            preloader,
            ...byToast(t('planner.priority.notChanged')),
          })
          // The record may go into a proposal request as it is.
          if (saved) Entidad.Prioridad = Prioridad
          // A save that gave nothing counts as false, so the others still count and the total
          // tells how many succeeded.
          return !!saved
        }
        // The saves start together, not one after another; the result is the number of those that
        // succeeded.
        return (await Promise.all(changed.map(save))).filter(Boolean).length
      },
      { what: t('planner.priority.change') },
    )
    // Undefined means that the operation gave no count, unlike 0, which means that every save
    // failed.
    if (done === undefined) return false
    if (!isOne) tellSummary(done, changed.length)
    else if (done) BkNotification.Toast(t('planner.priority.changed'))
    // Also true when no save succeeded, since the requests were made.
    return true
  }

  return {
    loadPriorityForEntityType,
    askForPriority,
    // Only a missing priority shows as NO_VALUE; a priority of 0 is shown as 0.
    priorityText: (entity: CriterionEntity, type?: EntityTypeData) =>
      recordOf(entity, type)?.Prioridad ?? NO_VALUE,
  }
}
