import { computed, inject, provide, type ComputedRef, type InjectionKey } from 'vue'
import { isLocked, useErpCall, type ErpCall } from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { joinNames } from '@/js/utils/joinNames'
import { useProductionPlanner } from './useProductionPlanner'

/** Also taken while only one order line is locked: a write that is under way may change any card of either column. */
const SUBJECT = 'planificacion:all'

const PLANNER_ERP: InjectionKey<{ erp: ErpCall; isWriting: ComputedRef<boolean> }> = Symbol('plannerErp')

export function providePlannerErp() {
  const { reloadColumns } = useProductionPlanner()
  const erp = useErpCall({ subject: SUBJECT, reload: () => reloadColumns({ keepsChoices: true }) })
  provide(PLANNER_ERP, { erp, isWriting: computed(() => erp.busy.value || isLocked(SUBJECT)) })
}

/** The page's calls, so that only one of its popups writes at a time. */
export const usePlannerErp = () => inject(PLANNER_ERP)!

interface Telling {
  done: string
  about: string
  reload: () => Promise<unknown>
  /** What the operator waits for, where the tap goes on after it. */
  outcome?: Promise<unknown>
}

/**
 * Once a tap has ended well, `done` is told, with what it is `about`, and its columns reload. After a refusal or a
 * missing reply the page does so by itself.
 */
export async function tellDone(tap: Promise<unknown>, { done, about, reload, outcome = tap }: Telling) {
  if (!(await Promise.race([outcome, tap]))) return
  BkNotification.Toast(joinNames(done, about))
  await tap
  await reload()
}
