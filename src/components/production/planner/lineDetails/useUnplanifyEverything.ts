import { computed } from 'vue'
import { BkNotification, ConfirmDialogQX } from '@/js/common/feedback/BKNotificationSupport'
import { t } from '@/js/i18n'
import { useProductionPlannerStore } from '@/js/stores/productionPlanner'
import { bold } from '../orderLine/questions'
import { usePlannerErp, type Outcome } from '../plannerErp'
import { deletePlanification } from '../planning/planningCalls'
import { useProductionPlannerUnplanification } from '../planning/unplanification'
import { useProductionPlanner } from '../useProductionPlanner'

/** Takes off a line every order that its column shows and that is not under way. */
export function useUnplanifyEverything(lineId: number, onUnplanified: () => void) {
  const store = useProductionPlannerStore()
  const { erp } = usePlannerErp()
  const { fetchLinesPlanifications, reloadPendingAndLines } = useProductionPlanner()
  const { validPlanificationsForUnplanification: removable } = useProductionPlannerUnplanification(lineId)
  const isCounted = () => !!store.productionLinesPlanificationsNum[lineId]

  const handleUnplanifyEverything = () =>
    erp.operation(async steps => {
      if (store.isLineOutdated[lineId] || (isCounted() && !removable.value.length))
        await steps.read(() => fetchLinesPlanifications([lineId]), {
          preloader: t('planner.unplanAll.loading'),
        })

      const orders = removable.value
      const question = t('planner.unplanAll.question', {
        orders: bold(t('planner.unplanAll.orders', { count: orders.length })),
      })
      if (!(await ConfirmDialogQX(question, t('planner.unplanAll.button')))) return

      const preloader = t('planner.unplanAll.running')
      const outcomes: Outcome[] = []
      for (const order of orders) outcomes.push(await deletePlanification(steps, order, { preloader }))
      if (outcomes.some(outcome => outcome !== 'unsent'))
        await steps.read(() => reloadPendingAndLines([lineId]), { preloader })

      const [done, total] = [outcomes.filter(outcome => outcome === 'done').length, orders.length]
      const summary = t(done === 1 && total === 1 ? 'planner.unplanAll.doneOne' : 'planner.unplanAll.done', {
        done,
        total,
      })
      BkNotification[done < total ? 'Failure' : 'Toast'](summary)
      if (done) onUnplanified()
    })

  return {
    canUnplanify: computed(() => isCounted() || removable.value.length > 0),
    handleUnplanifyEverything,
  }
}
