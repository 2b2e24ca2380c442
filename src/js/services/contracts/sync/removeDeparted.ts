import { ContractState, type EntityChanges } from '@tillora/common/contracts/entities'
import { t } from '@/js/i18n'
import { contractRepository } from '@/js/repositories/contracts/contractRepository'
import { cropRepository } from '@/js/repositories/contracts/cropRepository'
import { Database, ENTITY_TABLES } from '@/js/repositories/contracts/Database'
import { keysIn } from '@/js/repositories/contracts/masterDataRepository'
import { hasErpId, SyncStatus, type Row } from '@/js/repositories/contracts/rows'

/** What waits to be saved shows with the reason first, and goes with the next synchronisation. */
const removeOrTell = (
  table: 'contracts' | 'crops' | 'farmers',
  keys: (string | number)[],
  needed: number[] = [],
) =>
  Database.table(table)
    .where(table === 'farmers' ? 'code' : 'id_external')
    .anyOf(keys)
    .and(({ id }) => !needed.includes(id))
    .modify((row: Row & { state?: number }, ref: { value?: Row }) => {
      if (row.sync_status !== SyncStatus.PendingSave) return void delete ref.value
      row.sync_status = SyncStatus.Kept
      row.sync_error_msg = t('contracts.sync.deletedInErp')
      if (table === 'contracts') row.state = ContractState.Proposal // It has not become firm.
      delete row.unanswered
      delete row.changedInErp
    })

/**
 * Takes away what the ERP has removed, but for the field and the farmer of a crop or a contract that waits to be saved,
 * and the farmer of a new field.
 */
export const removeDeparted = ({ Farmers, Fields, Crops, Contracts }: EntityChanges) =>
  Database.transaction('rw', ENTITY_TABLES, async () => {
    const { fields } = Database
    const codesIn = (entries: unknown[] | null) => keysIn(entries, 'Codigo').map(String)

    await removeOrTell('contracts', keysIn(Contracts.RemoveData, 'Id').map(Number))
    await removeOrTell('crops', codesIn(Crops.RemoveData))

    const neededFields = [
      ...(await contractRepository.getAllSyncPending()),
      ...(await cropRepository.getAllSyncPending()),
    ].flatMap(({ sync_status, field }) => (sync_status === SyncStatus.PendingSave ? [field] : []))
    const newFields = await fields
      .where('sync_status')
      .equals(SyncStatus.PendingSave)
      .and(field => !hasErpId(field))
      .toArray()
    const neededFarmers = [...newFields, ...(await fields.bulkGet(neededFields))].flatMap(
      field => field?.farmer ?? [],
    )

    await fields
      .where('code')
      .anyOf(codesIn(Fields.RemoveData))
      .and(field => hasErpId(field) && !neededFields.includes(field.id))
      .delete()
    await removeOrTell('farmers', codesIn(Farmers.RemoveData), neededFarmers)
  })
