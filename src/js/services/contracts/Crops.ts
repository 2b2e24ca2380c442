/*
 * Adds to the generic entity operations what crops need because they belong to a field. Crops that
 * wait for upload are returned with the field's row in place of its key. When a field is deleted,
 * its unsaved crops are marked as DeletedWithField, and settleDeletedWithField decides about them
 * once the field's own fate shows in its row.
 */
import { cropRepository } from '@/js/repositories/contracts/cropRepository'
import { Database } from '@/js/repositories/contracts/Database'
import { fieldRepository } from '@/js/repositories/contracts/fieldRepository'
import { isLive, SyncStatus, type Crop, type CropWithField } from '@/js/repositories/contracts/rows'
import { entityService } from './entityService'
import * as kinds from './sync/kinds'

export const cropWithField = async (crop: Crop): Promise<CropWithField> => ({
  ...crop,
  field: await fieldRepository.getById(crop.field),
})

const crops = entityService(cropRepository, kinds.crops)

export const Crops = {
  ...crops,
  getAllSyncPending: async () => Promise.all((await crops.getAllSyncPending()).map(cropWithField)),
  getAllPrimaryKeys: async () => (await crops.getAllListed()).map(({ code }) => code),

  isAnyDeletionUnanswered: async () =>
    (await Database.crops
      .where('sync_status')
      .equals(SyncStatus.PendingDelete)
      .and(({ unanswered }) => !!unanswered)
      .count()) > 0,

  /** Crops deleted with their field are gone with it, or wait again to be saved if the ERP has kept the field. */
  async settleDeletedWithField() {
    const waiting = await Database.crops.where('sync_status').equals(SyncStatus.DeletedWithField).toArray()
    for (const { id, field } of waiting) {
      // There are three outcomes. Without a field row the crop goes, with a live one it waits to
      // be saved again, and with a row that is still there but not live it keeps its mark until a
      // later call.
      const kept = await Database.fields.get(field)
      if (!kept) await Database.crops.delete(id)
      else if (isLive(kept)) await Database.crops.update(id, { sync_status: SyncStatus.PendingSave })
    }
  },
}
