/*
 * Gives access to the reference lists in the device's database through masterDataRepository. The
 * general getAll is held back from the export, and each list has a method that fixes the table
 * name, which may differ from the method's: getAllFamilies reads familiesOfVarieties.
 */
import type { DcDefinition } from '@tillora/common/contracts/masterData'
import { Database } from '@/js/repositories/contracts/Database'
import { masterDataRepository } from '@/js/repositories/contracts/masterDataRepository'

const { getAll, ...tables } = masterDataRepository

/** The ERP's reference lists, as the last download left them on the device. */
export const MasterData = {
  ...tables,
  getAllCountries: () => getAll('countries'),
  getAllVATRate: () => getAll('vatRate'),
  getAllRetention: () => getAll('retention'),
  getAllBusiness: () => getAll('business'),
  getAllWayToPay: () => getAll('wayToPay'),
  getAllZones: () => getAll('zones'),
  getAllOwnershipTypes: () => getAll('ownershipTypes'),
  getAllCampaigns: () => getAll('campaign'),
  getAllProtocols: () => getAll('qprotocols'),
  getAllVarieties: () => getAll('varieties'),
  getAllFamilies: () => getAll('familiesOfVarieties'),

  getAllDcs: () => getAll('dcs'),
  addDcs: (definitions: DcDefinition[]) => tables.addMasterData(definitions, 'dcs'),
  updateDCById: (code: string, changes: Partial<DcDefinition>) => Database.table('dcs').update(code, changes),
  deleteDCById: (code: string) => tables.removeMasterData([code], 'dcs'),
  // A missing order counts as 0, so such a definition comes before one with order 1. Definitions
  // of equal order stay as getByKey returned them.
  getDCByEntity: async (entity: number) =>
    (await tables.getByKey('dcs', 'entity', entity)).sort((a, b) => (a.order ?? 0) - (b.order ?? 0)),
}
