import type { Respuesta } from '@tillora/common/respuesta'
import { computed, inject, provide, type ComputedRef, type InjectionKey } from 'vue'
import {
  isLocked,
  toastConnectionFailed,
  useErpCall,
  type Counts,
  type ErpCall,
  type ErpSteps,
  type Subject,
  type WriteOptions,
} from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import type { Repeatable } from '@/js/services/once'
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

/** "unknown": no reply, so the ERP may have done it. "changed": not sent, since the card is out of date. */
export type Outcome = 'done' | 'refused' | 'unknown' | 'changed' | 'unsent'

export interface WriteTexts {
  preloader: string
  done?: string
  /** In place of the ERP's reason when it gives none. Without it neither that nor a missing reply is told. */
  failed?: string
}

async function tellOutcome(
  write: (options: WriteOptions) => Promise<Respuesta | undefined>,
  { preloader, done, failed }: WriteTexts,
): Promise<Outcome> {
  let hasFailed = false
  function tellFailure(error: unknown) {
    hasFailed = true
    if (failed) toastConnectionFailed(error)
  }
  const reply = await write({ preloader, tellFailure, reload: () => {} })
  if (!reply) return hasFailed ? 'unknown' : 'unsent'
  if (reply.Valor) BkNotification.Toast(done)
  else if (failed) BkNotification.Failure(reply.Mensaje || failed)
  return reply.Valor ? 'done' : 'refused'
}

/** Sends one write and toasts its outcome. The caller reloads: it knows which lines it has touched. */
export const writeAndTell = <Reply extends Respuesta>(
  erp: ErpSteps,
  call: (() => Promise<Reply>) & Repeatable<Reply>,
  texts: WriteTexts,
) => tellOutcome(options => erp.writeReply(call, options), texts)

interface Counting<Sent> extends Omit<Counts<Sent>, 'onDone'> {
  subject: Subject
  /** In place of the reload of both columns. */
  reload?: () => unknown
}

/** The same for one that counts at each call. It is "done" also when the user says so of an earlier one. */
export async function writeOnceAndTell<Sent>(
  erp: ErpSteps,
  call: (sent: Sent) => Promise<Respuesta>,
  texts: WriteTexts,
  { subject, reload, ...counts }: Counting<Sent>,
) {
  let isDone = false
  const onDone = () => void (isDone = true)
  const outcome = await tellOutcome(
    options => erp.writeReply(call, { ...options, subject, reload, counts: { ...counts, onDone } }),
    texts,
  )
  return isDone ? 'done' : outcome
}

export function refuseUnsent(reason: string | undefined): Outcome {
  BkNotification.Failure(reason)
  return 'unsent'
}
