/*
 * Reads one part on behalf of the current worker and sorts the reply. A body with Valor is a
 * refusal and is told to the user, one with Table1 holds the part in its first row, and anything
 * else counts as a failed read.
 */
import type { ErpCall, ReadOptions } from '@/composables/useErpCall'
import { t } from '@/js/i18n'
import { UnreadableReply } from '@/js/services/api'
import { callFetchWorkPartDetail } from '@/js/services/repairs/parts'
import { useRepairPartsStore } from '@/js/stores/repairParts'
import { reasonOr } from '../repairCalls'

/** Null where the ERP has no such part; undefined after a failure, and for a reply that has been overtaken. */
export async function fetchWorkPartDetails(
  erp: Pick<ErpCall, 'read'>,
  workPartId: number,
  options?: ReadOptions,
) {
  const { worker } = useRepairPartsStore()
  // Without a worker nothing is requested, and the result is undefined as after a failure.
  if (!worker) return
  const { tellFailure, onRefused } = reasonOr(t('repairDetails.failed'))

  const reply = await erp.read(
    async () => {
      const body = await callFetchWorkPartDetail(worker.Id, workPartId)
      if (body && ('Valor' in body || Array.isArray(body.Table1))) return body
      // Thrown inside the read, so that such a reply does not pass for a missing part.
      throw new UnreadableReply('The reply has no Table1')
    },
    { preloader: false, tellFailure, ...options },
  )
  if (!reply) return
  if (!('Valor' in reply)) return reply.Table1?.[0] ?? null
  // A background read keeps a refusal to itself.
  if (!options?.background) onRefused(reply)
}
