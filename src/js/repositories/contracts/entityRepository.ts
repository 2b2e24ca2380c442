import type { Collection, Table } from 'dexie'
import { deepToRaw } from '@/js/utils/deepToRaw'
import { SyncStatus, type New, type Row } from './rows'

type Query<Stored extends Row> = Collection<Stored, number, New<Stored>>

/** The queries that farmers, fields, crops and contracts share. */
export function entityRepository<Stored extends Row>(
  table: Table<Stored, number, New<Stored>>,
  list = (query: Query<Stored>): Promise<Stored[]> => query.toArray(),
) {
  /** For the download's list. What the ERP has kept is not in it, so that it comes again as the ERP has it. */
  const listed = () =>
    table.where('sync_status').between(SyncStatus.Synced, SyncStatus.PendingDelete, true, false)

  return {
    listed,
    getAll: () => list(table.where('sync_status').below(SyncStatus.PendingDelete)),
    getAllListed: () => list(listed()),
    /** With what the ERP has kept. */
    getAllSyncPending: () => list(table.where('sync_status').notEqual(SyncStatus.Synced)),
    countSyncPending: () => table.where('sync_status').above(SyncStatus.Synced).count(),

    async getById(id: number | string) {
      const key = parseInt(String(id), 10)
      return Number.isNaN(key) ? undefined : table.get(key)
    },

    add: (record: New<Stored>): Promise<number> => table.add(deepToRaw(record)),

    /** Gives the number of rows with that key. */
    updateById: (id: number, changes: Partial<Stored>): Promise<number> =>
      table
        .where('id')
        .equals(id)
        .modify((row: Stored) => {
          Object.assign(row, deepToRaw(changes))
          if (changes.sync_status) row.revision = (row.revision ?? 0) + 1
        }),

    deleteById: (id: number): Promise<number> => table.where('id').equals(id).delete(),
  }
}

export type EntityRepository<Stored extends Row> = ReturnType<typeof entityRepository<Stored>>
