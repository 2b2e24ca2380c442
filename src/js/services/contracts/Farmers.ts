import { farmerRepository } from '@/js/repositories/contracts/farmerRepository'
import { SyncStatus, type Farmer, type New } from '@/js/repositories/contracts/rows'
import { entityService } from './entityService'

const farmers = entityService(farmerRepository, farmer => farmer.code)

export const Farmers = {
  ...farmers,
  add: (farmer: Omit<New<Farmer>, 'sync_status'>) =>
    farmers.add({ ...farmer, sync_status: SyncStatus.PendingSave }),
  getFarmersFullInfo: farmerRepository.getFarmersFullInfo,
  getAllPrimaryKeys: async () => (await farmers.getAllListed()).map(({ code }) => code),
}
