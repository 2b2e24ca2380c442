import type { EntityChanges } from '@tillora/common/contracts/entities'
import { contractRepository } from '@/js/repositories/contracts/contractRepository'
import { cropRepository } from '@/js/repositories/contracts/cropRepository'
import { Database, ENTITY_TABLES } from '@/js/repositories/contracts/Database'
import { keysIn } from '@/js/repositories/contracts/masterDataRepository'
import { hasErpId, SyncStatus } from '@/js/repositories/contracts/rows'

/** Takes away what the ERP has removed, but for the field and the farmer of anything that waits to be saved. */
export const removeDeparted = ({ Farmers, Fields, Crops, Contracts }: EntityChanges) =>
  Database.transaction('rw', ENTITY_TABLES, async () => {
    const { farmers, fields, crops, contracts } = Database
    const codesIn = (entries: unknown[] | null) => keysIn(entries, 'Codigo').map(String)

    await contracts.where('id_external').anyOf(keysIn(Contracts.RemoveData, 'Id').map(Number)).delete()
    await crops.where('id_external').anyOf(codesIn(Crops.RemoveData)).delete()

    const neededFields = [
      ...(await contractRepository.getAllSyncPending()),
      ...(await cropRepository.getAllSyncPending()),
    ].flatMap(({ sync_status, field }) => (sync_status === SyncStatus.PendingSave ? [field] : []))
    const neededFarmers = (await fields.bulkGet(neededFields)).map(field => field?.farmer)

    await fields
      .where('code')
      .anyOf(codesIn(Fields.RemoveData))
      .and(field => hasErpId(field) && !neededFields.includes(field.id))
      .delete()
    await farmers
      .where('code')
      .anyOf(codesIn(Farmers.RemoveData))
      .and(({ id }) => !neededFarmers.includes(id))
      .delete()
  })
