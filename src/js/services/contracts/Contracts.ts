/*
 * Offers the contract operations, built by entityService from the repository and the contract's
 * sync kind, with some members of its own. These come after the spread, so they win over generic
 * ones of the same name. Contracts that wait for upload are returned with the full field in place
 * of its key.
 */
import { t } from '@/js/i18n'
import { contractRepository } from '@/js/repositories/contracts/contractRepository'
import { fieldRepository } from '@/js/repositories/contracts/fieldRepository'
import { Database } from '@/js/repositories/contracts/Database'
import { countsAsFirm, type Contract, type ContractWithField } from '@/js/repositories/contracts/rows'
import { entityService, LocalRefusal } from './entityService'
import * as kinds from './sync/kinds'

export const contractWithField = async <Picture>(
  contract: Contract<Picture>,
): Promise<ContractWithField<Picture>> => ({
  ...contract,
  field: (await fieldRepository.getByIdFull(contract.field))[0],
})

const contracts = entityService(contractRepository, kinds.contracts)

export const Contracts = {
  ...contracts,
  getById: contractRepository.getById,

  /** An editor that was open during a synchronisation does not know that the contract has become firm. */
  updateById: (id: number, changes: Partial<Contract>, seen?: Contract) =>
    Database.transaction('rw', 'contracts', async () => {
      // Read inside the transaction, so the contract cannot become firm between this check and the
      // write. The check looks at the stored row and not at the changes: the update that makes a
      // contract firm passes, and the next one is refused.
      const stored = await Database.contracts.get(id)
      if (stored && countsAsFirm(stored)) throw new LocalRefusal(t('contracts.contract.isFirmInErp'))
      await contracts.updateById(id, changes, seen)
    }),

  getContractsByField: contractRepository.getContractsByField,
  getContractsByFarmer: contractRepository.getContractsByFarmer,
  getAllSyncPending: async () => Promise.all((await contracts.getAllSyncPending()).map(contractWithField)),
  getAllPrimaryKeys: contractRepository.getListedErpIds,
}
