/*
 * Builds the farmer operations on entityService; a farmer added here waits for upload from the
 * start.
 */
import { Database } from '@/js/repositories/contracts/Database'
import { farmerRepository } from '@/js/repositories/contracts/farmerRepository'
import { SyncStatus, type Farmer, type New } from '@/js/repositories/contracts/rows'
import { entityService } from './entityService'
import * as kinds from './sync/kinds'

const farmers = entityService(farmerRepository, kinds.farmers)

export const Farmers = {
  ...farmers,
  add: (farmer: Omit<New<Farmer>, 'sync_status'>) =>
    farmers.add({ ...farmer, sync_status: SyncStatus.PendingSave }),
  getFarmersFullInfo: farmerRepository.getFarmersFullInfo,

  // Counts farmers without a code whose row has no unanswered mark. One with the mark may already
  // be in the ERP, so it does not count as refused.
  isAnyRefused: async () =>
    (await Database.farmers
      .where('code')
      .equals('')
      .and(({ unanswered }) => !unanswered)
      .count()) > 0,

  getAllPrimaryKeys: async () => (await farmers.getAllListed()).map(({ code }) => code),
}
