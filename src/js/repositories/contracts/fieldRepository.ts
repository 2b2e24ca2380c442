/*
 * Adds to the shared queries those that need the field's own indexes, and joins a field with its
 * farmer's row.
 */
import { Database } from './Database'
import { entityRepository } from './entityRepository'
import { SyncStatus, type Field, type FieldWithFarmer } from './rows'

const fields = entityRepository(Database.fields)

/**
 * Gives a copy, so the row passed in keeps its key; `farmer` is undefined when no row has that
 * key.
 */
export const withFarmer = async (field: Field): Promise<FieldWithFarmer> => ({
  ...field,
  farmer: await Database.farmers.get(field.farmer),
})

export const fieldRepository = {
  ...fields,
  getAllAlreadySync: () => Database.fields.where('sync_status').equals(SyncStatus.Synced).toArray(),

  /** The first field with that code, other than `exceptId`. */
  getByCode: (code: string, exceptId = 0) =>
    Database.fields
      .where('code')
      .equals(code)
      .and(({ id }) => id !== exceptId)
      .first(),

  // A list of one, or an empty one for an unknown or non-numeric id.
  async getByIdFull(id: number | string) {
    const field = await fields.getById(id)
    return field ? [await withFarmer(field)] : []
  },
}
