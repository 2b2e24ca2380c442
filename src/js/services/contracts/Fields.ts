import { t } from '@/js/i18n'
import { contractRepository } from '@/js/repositories/contracts/contractRepository'
import { Database } from '@/js/repositories/contracts/Database'
import { fieldRepository, withFarmer } from '@/js/repositories/contracts/fieldRepository'
import { hasErpId, isPending } from '@/js/repositories/contracts/rows'
import { Crops, isCropInErp } from './Crops'
import { entityService, LocalRefusal } from './entityService'

const fields = entityService(fieldRepository, hasErpId)

export const Fields = {
  ...fields,
  getByCode: fieldRepository.getByCode,
  getByIdFull: fieldRepository.getByIdFull,
  getAllSyncPending: async () => Promise.all((await fields.getAllSyncPending()).map(withFarmer)),
  getAllPrimaryKeys: async () => (await fieldRepository.getAllAlreadySync()).map(({ code }) => code),

  /** Without their field, its unsent crops and contracts could never go out. */
  deleteById: (id: number) =>
    Database.transaction('rw', ['fields', 'crops', 'contracts'], async () => {
      if ((await contractRepository.getContractsByField(id)).some(isPending))
        throw new LocalRefusal(t('contracts.field.hasUnsentContract'))
      for (const crop of await Database.crops.where('field').equals(id).toArray())
        if (!isCropInErp(crop)) await Crops.deleteById(crop.id)
      await fields.deleteById(id)
    }),
}
