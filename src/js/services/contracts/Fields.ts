/*
 * Adds to the generic entity operations what fields need, above all a deletion that deals with the
 * crops and contracts of the field. It runs in one transaction over the three tables, so a refusal
 * or a failure on the way leaves them all as they were.
 */
import { t } from '@/js/i18n'
import { contractRepository } from '@/js/repositories/contracts/contractRepository'
import { Database } from '@/js/repositories/contracts/Database'
import { fieldRepository, withFarmer } from '@/js/repositories/contracts/fieldRepository'
import { isPending, SyncStatus } from '@/js/repositories/contracts/rows'
import { Crops } from './Crops'
import { entityService, LocalRefusal } from './entityService'
import * as kinds from './sync/kinds'

const fields = entityService(fieldRepository, kinds.fields)

export const Fields = {
  ...fields,
  getByCode: fieldRepository.getByCode,
  getByIdFull: fieldRepository.getByIdFull,
  getAllSyncPending: async () => Promise.all((await fields.getAllSyncPending()).map(withFarmer)),
  getAllPrimaryKeys: async () => (await fieldRepository.getAllAlreadySync()).map(({ code }) => code),

  /** Without their field, its unsent contracts could never go out. */
  deleteById: (id: number) =>
    Database.transaction('rw', ['fields', 'crops', 'contracts'], async () => {
      if ((await contractRepository.getContractsByField(id)).some(isPending))
        throw new LocalRefusal(t('contracts.field.hasUnsentContract'))
      await Database.crops
        .where('field')
        .equals(id)
        .and(({ sync_status }) => sync_status === SyncStatus.PendingSave)
        .modify({ sync_status: SyncStatus.DeletedWithField })
      await fields.deleteById(id)
      // If the deletion above has removed the row outright, the crops just marked go with it now.
      // If the row stays to wait for the ERP, they keep their mark, and a later call settles them.
      await Crops.settleDeletedWithField()
    }),
}
