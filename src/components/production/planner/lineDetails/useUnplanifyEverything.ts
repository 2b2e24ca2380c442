/*
 * Empties a line of the orders that may be taken off it, after one question for all of them. The
 * operation first makes sure that the line's cards are loaded, then asks, deletes order by order
 * and reloads the pending orders and the line. What it returns decides the closing message and
 * whether `onUnplanified` is called; an operation that ends early returns nothing and leaves both
 * out.
 */
import type { Planification } from '@tillora/common/production/planificador'
import { computed } from 'vue'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { confirm } from '@/js/common/feedback/confirm'
import { t } from '@/js/i18n'
import { useProductionPlannerStore } from '@/js/stores/productionPlanner'
import { joinNames } from '@/js/utils/joinNames'
import { bold } from '../orderLine/questions'
import { usePlannerErp } from '../plannerErp'
import { deletePlanification, tellNotListed } from '../planning/unplanOrder'
import { useProductionPlannerUnplanification } from '../planning/unplanification'
import { useProductionPlanner } from '../useProductionPlanner'

/** Takes off a line every order that its column shows and that is not under way. */
export function useUnplanifyEverything(lineId: number, onUnplanified: () => void) {
  const store = useProductionPlannerStore()
  const { erp } = usePlannerErp()
  const { fetchLinesPlanifications, reloadPendingAndLines } = useProductionPlanner()
  const { validPlanificationsForUnplanification: removable } = useProductionPlannerUnplanification(lineId)
  // False for a count of 0 as well as for a line that has not been counted yet.
  const isCounted = () => !!store.productionLinesPlanificationsNum[lineId]

  async function handleUnplanifyEverything() {
    const line = store.unfilteredLinesPlanifications.find(({ Id }) => Id === lineId)?.Nombre
    const result = await erp.operation(
      async steps => {
        // A closed line may have a count but no cards yet, so the cards are fetched before the
        // question; otherwise it would speak of 0 orders.
        if (store.isLineOutdated[lineId] || (isCounted() && !removable.value.length))
          await steps.read(() => fetchLinesPlanifications([lineId]), {
            preloader: t('planner.unplanAll.loading'),
          })

        // Read after the fetch and only once, so that the question, the loop and the total refer
        // to the same list.
        const orders = removable.value
        const markup = t('planner.unplanAll.question', {
          orders: bold(joinNames(t('planner.unplanAll.orders', { count: orders.length }), line)),
        })
        if (!(await steps.ask(() => confirm({ title: t('planner.unplanAll.button'), markup })))) return

        const preloader = t('planner.unplanAll.running')
        const unplanned: Planification[] = []
        // Each deletion is awaited before the next starts. One that fails is left out of
        // `unplanned`, and the loop goes on with the rest.
        for (const order of orders)
          if (await deletePlanification(steps, order, preloader)) unplanned.push(order)
        // Needed even if some deletions failed, since others may have changed the line.
        if (orders.length) await steps.read(() => reloadPendingAndLines([lineId]), { preloader })
        return { unplanned, total: orders.length }
      },
      { what: joinNames(t('planner.unplanAll.button'), line) },
    )
    if (!result) return
    const { unplanned, total } = result
    const done = unplanned.length
    // The singular text is for 1 of 1 only; 1 of 3 takes the general one with both numbers and is
    // shown as a failure.
    const summary = t(done === 1 && total === 1 ? 'planner.unplanAll.doneOne' : 'planner.unplanAll.done', {
      done,
      total,
    })
    BkNotification[done < total ? 'Failure' : 'Toast'](joinNames(summary, line))
    tellNotListed(unplanned)
    if (done) onUnplanified()
  }

  // The count makes the action available before the cards of the line are loaded.
  return {
    canUnplanify: computed(() => isCounted() || removable.value.length > 0),
    handleUnplanifyEverything,
  }
}
