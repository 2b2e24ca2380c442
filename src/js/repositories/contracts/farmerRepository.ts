import { groupBy } from '@tillora/common/objects'
import { withoutPictures } from './contractRepository'
import { Database } from './Database'
import { entityRepository } from './entityRepository'
import { farmersOf, isLive, type FullFarmer } from './rows'

async function readFamilies(ids?: number[]) {
  const { farmers, fields, crops, contracts } = Database
  if (!ids)
    return Promise.all([
      farmers.toArray(),
      fields.toArray(),
      crops.toArray(),
      withoutPictures(contracts.toCollection()),
    ])

  // A field is filed under one of its owner's rows, and an owner has a row for each company.
  const chosen = await farmers.where('id').anyOf(ids).toArray()
  const codes = chosen.map(({ code }) => code).filter(Boolean)
  const owners = [...ids, ...(await farmers.where('code').anyOf(codes).primaryKeys())]
  const owned = await fields.where('farmer').anyOf(owners).sortBy('id')
  const fieldIds = owned.map(({ id }) => id)
  return Promise.all([
    chosen,
    owned,
    crops.where('field').anyOf(fieldIds).toArray(),
    withoutPictures(contracts.where('field').anyOf(fieldIds)),
  ])
}

export const farmerRepository = {
  ...entityRepository(Database.farmers),

  /** Farmers with their fields, crops and contracts, leaving out those of the three that wait for deletion. */
  async getFarmersFullInfo(ids?: number[]) {
    const [farmers, fields, crops, contracts] = await readFamilies(ids)
    const cropsOf = groupBy(crops.filter(isLive), crop => crop.field)
    const contractsOf = groupBy(contracts.filter(isLive), contract => contract.field)
    const byId = new Map(farmers.map(farmer => [farmer.id, { ...farmer, fields: [] } as FullFarmer]))

    for (const field of fields.filter(isLive)) {
      const full = Object.assign(field, {
        crops: cropsOf.get(field.id) ?? [],
        contracts: contractsOf.get(field.id) ?? [],
      })
      for (const id of farmersOf(field)) byId.get(id)?.fields.push(full)
    }
    return [...byId.values()]
  },
}
