import { contractRepository } from '@/js/repositories/contracts/contractRepository'
import { fieldRepository } from '@/js/repositories/contracts/fieldRepository'
import { hasErpId, type Contract, type ContractWithField } from '@/js/repositories/contracts/rows'
import { entityService } from './entityService'

export const contractWithField = async (contract: Contract): Promise<ContractWithField> => ({
  ...contract,
  field: (await fieldRepository.getByIdFull(contract.field))[0],
})

const contracts = entityService(contractRepository, hasErpId)

export const Contracts = {
  ...contracts,
  getContractsByField: contractRepository.getContractsByField,
  getContractsByFarmer: contractRepository.getContractsByFarmer,
  getAllSyncPending: async () => Promise.all((await contracts.getAllSyncPending()).map(contractWithField)),
  getAllPrimaryKeys: async () => (await contracts.getAllListed()).map(({ id_external }) => id_external ?? 0),
}
