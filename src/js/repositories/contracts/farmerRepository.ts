import { groupBy } from '@tillora/common/objects'
import { withoutPictures } from './contractRepository'
import { Database, ENTITY_TABLES } from './Database'
import { entityRepository } from './entityRepository'
import { farmersOf, isLive, type FullFarmer } from './rows'

const KEYS_AT_ONCE = 1000

/** In parts: one is unpacked while the database fetches the next, and the search bar takes keys in between. */
async function readAllFields() {
  const lastKey = Number((await Database.fields.toCollection().lastKey()) ?? 0)
  const parts = []
  for (let from = 0; from <= lastKey; from += KEYS_AT_ONCE)
    parts.push(
      Database.fields
        .where('id')
        .between(from, from + KEYS_AT_ONCE)
        .toArray(),
    )
  return (await Promise.all(parts)).flat()
}

async function readFamilies(ids?: number[]) {
  const { farmers, fields, crops, contracts } = Database
  if (!ids)
    return Promise.all([
      readAllFields(),
      farmers.toArray(),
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
    owned,
    chosen,
    crops.where('field').anyOf(fieldIds).toArray(),
    withoutPictures(contracts.where('field').anyOf(fieldIds)),
  ])
}

export const farmerRepository = {
  ...entityRepository(Database.farmers),

  /** Farmers with their fields, crops and contracts, leaving out those of the three that wait for deletion. */
  async getFarmersFullInfo(ids?: number[]) {
    const [fields, farmers, crops, contracts] = await Database.transaction('r', ENTITY_TABLES, () =>
      readFamilies(ids),
    )
    const cropsOf = groupBy(crops.filter(isLive), crop => crop.field)
    const contractsOf = groupBy(contracts.filter(isLive), contract => contract.field)
    const byId = new Map(
      farmers.map(farmer => [farmer.id, Object.assign(farmer, { fields: [] }) as FullFarmer]),
    )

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
