import { t } from '@/js/i18n'
import type { EntityRepository } from '@/js/repositories/contracts/entityRepository'
import { Database } from '@/js/repositories/contracts/Database'
import { isPending, isPerhapsInErp, SyncStatus, type New, type Row } from '@/js/repositories/contracts/rows'
import { basisOf } from './sync/copies'
import type { Kind } from './sync/kinds'

/** The message is for the user. */
export class LocalRefusal extends Error {}

const gone = () => new LocalRefusal(t('contracts.recordIsGone'))

/** Of a record that has changed on both sides: what is here is dropped, goes over the ERP's, or beside it. */
export type Settlement = 'takeErp' | 'sendOwn' | 'sendBoth'

/** What the services of farmers, fields, crops and contracts share. None of it asks the ERP. */
export function entityService<Stored extends Row>(repository: EntityRepository<Stored>, kind: Kind<Stored>) {
  const { getAll, getAllListed, getById, getAllSyncPending, countSyncPending } = repository

  /** `seen` is the row as it was edited: a synchronisation may have renewed it since. */
  const updateById = (id: number, changes: Partial<Stored>, seen?: Stored) =>
    Database.transaction('rw', kind.table.name, async () => {
      const stored = await kind.table.get(id)
      if (!stored) throw gone()
      const basis = !isPending(stored) && basisOf(kind, stored, seen ?? stored, changes)
      await repository.updateById(id, { ...changes, ...basis })
    })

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
      const row = await kind.table.get(id)
      if (!row) throw gone()
      if (kind.isInErp(row) || row.unanswered)
        await updateById(id, { sync_status: SyncStatus.PendingDelete } as Partial<Stored>)
      else await repository.deleteById(id)
    },

    settle: (id: number, choice: Settlement) =>
      Database.transaction('rw', kind.table.name, async () => {
        const row = await kind.table.get(id)
        const record = row?.changedInErp as New<Stored> | undefined
        if (!row || !record) return
        // The next download takes the row for this record, and what is here for a later change.
        if (choice === 'sendOwn' && isPerhapsInErp(row))
          row.unanswered = { revision: -1, traits: JSON.stringify(kind.traits(record)[0]) }
        row.sync_error_msg = ''
        delete row.changedInErp
        if (choice === 'sendBoth') await kind.table.add(record)
        if (choice === 'sendOwn') row.builtOn = [kind.figures(record)]
        if (choice === 'takeErp') {
          delete row.unanswered
          Object.assign(row, record, { id })
        }
        await kind.table.put(row)
      }),
  }
}
