import type { Respuesta } from '@tillora/common/respuesta'
import { computed, inject, provide, type ComputedRef, type InjectionKey } from 'vue'
import { isLocked, useErpCall, type ErpCall, type ErpSteps } from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { useProductionPlanner } from './useProductionPlanner'

/** One lock for all: a write that is under way may change any card of either column. */
const SUBJECT = 'planificacion:all'

const PLANNER_ERP: InjectionKey<{ erp: ErpCall; isWriting: ComputedRef<boolean> }> = Symbol('plannerErp')

export function providePlannerErp() {
  const erp = useErpCall({ subject: SUBJECT, reload: useProductionPlanner().reloadColumns })
  provide(PLANNER_ERP, { erp, isWriting: computed(() => erp.busy.value || isLocked(SUBJECT)) })
}

/** The page's calls, so that an operation goes on when the popup that began it has closed. */
export const usePlannerErp = () => inject(PLANNER_ERP)!

/** "unknown": no reply, so the ERP may have done it. */
export type Outcome = 'done' | 'refused' | 'unknown' | 'unsent'

export interface WriteTexts {
  preloader: string
  done?: string
  /** In place of the ERP's reason when it gives none. Without it failures are not told. */
  failed?: string
}

/** Sends one write and toasts its outcome. The caller reloads: it knows which lines it has touched. */
export async function writeAndTell(
  erp: ErpSteps,
  call: () => Promise<Respuesta>,
  { preloader, done, failed }: WriteTexts,
): Promise<Outcome> {
  const tellFailure = () => BkNotification.Failure(failed)
  const reply = await erp.writeReply(call, { preloader, tellFailure, reload: () => {} })
  if (!reply) return 'unknown'
  if (reply.Valor) BkNotification.Toast(done)
  else if (failed) BkNotification.Failure(reply.Mensaje || failed)
  return reply.Valor ? 'done' : 'refused'
}

export function refuseUnsent(reason: string | undefined): Outcome {
  BkNotification.Failure(reason)
  return 'unsent'
}
