import type { Collection } from 'dexie'
import { Database } from './Database'
import { entityRepository } from './entityRepository'
import { withTexts } from './pictures'
import type { Contract, New } from './rows'

const AT_ONCE = 20

/** In parts: photos that are still text would not fit in a tablet's memory, those of all contracts together. */
export async function withoutPictures(query: Collection<Contract, number, New<Contract>>) {
  const contracts: Contract[] = []
  const ids = await query.primaryKeys()
  for (let start = 0; start < ids.length; start += AT_ONCE)
    for (const contract of await Database.contracts.bulkGet(ids.slice(start, start + AT_ONCE))) {
      if (!contract) continue
      delete contract.images
      delete contract.signature
      contracts.push(contract)
    }
  return contracts
}

const ofFields = (fieldIds: number[]) => withoutPictures(Database.contracts.where('field').anyOf(fieldIds))

const contracts = entityRepository(Database.contracts, withoutPictures)

/** Only `getById` gives photos and signature. */
export const contractRepository = {
  ...contracts,
  /** Not within a transaction. */
  async getById(id: number | string) {
    const contract = await contracts.getById(id)
    return contract && withTexts(contract)
  },
  /** Of those that the download's list names. From the indexes: no row is read. */
  async getListedErpIds() {
    const erpIds = new Map<number, number>()
    await Database.contracts
      .orderBy('id_external')
      .eachKey((erpId, { primaryKey }) => void erpIds.set(primaryKey, Number(erpId)))
    return (await contracts.listed().primaryKeys()).map(id => erpIds.get(id) ?? 0)
  },
  getContractsByField: (fieldId: number) => ofFields([fieldId]),
  getContractsByFarmer: async (farmerId: number) =>
    ofFields(await Database.fields.where('farmer').equals(farmerId).primaryKeys()),
}
