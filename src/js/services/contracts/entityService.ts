import { t } from '@/js/i18n'
import type { EntityRepository } from '@/js/repositories/contracts/entityRepository'
import { SyncStatus, type New, type Row } from '@/js/repositories/contracts/rows'

/** Its message is for the user. */
export class LocalRefusal extends Error {}

const gone = () => new LocalRefusal(t('contracts.recordIsGone'))

/** What the services of farmers, fields, crops and contracts share. None of it asks the ERP. */
export function entityService<Stored extends Row>(
  repository: EntityRepository<Stored>,
  isInErp: (row: Stored) => unknown,
) {
  const { getAll, getAllListed, getById, getAllSyncPending, countSyncPending } = repository

  async function updateById(id: number, record: Partial<Stored>) {
    if (!(await repository.updateById(id, record))) throw gone()
  }

  return {
    getAll,
    getAllListed,
    getById,
    getAllSyncPending,
    countSyncPending,
    updateById,

    async add(record: New<Stored>) {
      await repository.add(record)
      return record
    },

    /** What the ERP holds, or may hold, is only marked, until the upload has removed it there. */
    async deleteById(id: number) {
      const row = await getById(id)
      if (!row) throw gone()
      if (isInErp(row) || row.unanswered)
        await updateById(id, { sync_status: SyncStatus.PendingDelete } as Partial<Stored>)
      else await repository.deleteById(id)
    },
  }
}
