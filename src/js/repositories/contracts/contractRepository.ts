import type { Collection } from 'dexie'
import { Database } from './Database'
import { entityRepository } from './entityRepository'
import type { Contract, New } from './rows'

/** One row at a time: the photos of all contracts together would not fit in a tablet's memory. */
export async function withoutPictures(query: Collection<Contract, number, New<Contract>>) {
  const contracts: Contract[] = []
  await query.each(contract => {
    delete contract.images
    delete contract.signature
    contracts.push(contract)
  })
  return contracts
}

const ofFields = (fieldIds: number[]) => withoutPictures(Database.contracts.where('field').anyOf(fieldIds))

/** Only `getById` gives photos and signature. */
export const contractRepository = {
  ...entityRepository(Database.contracts, withoutPictures),
  getContractsByField: (fieldId: number) => ofFields([fieldId]),
  getContractsByFarmer: async (farmerId: number) =>
    ofFields(await Database.fields.where('farmer').equals(farmerId).primaryKeys()),
}
