import { isRecord } from '@tillora/common/objects'
import type { Table } from 'dexie'
import { Database, type MasterRow, type MasterTable } from './Database'

type Key = string | number

const tableOf = <Name extends MasterTable>(name: Name): Table<MasterRow[Name], Key> => Database.table(name)
const keyNameOf = (table: MasterTable) => (table === 'dcs' ? 'code' : 'id')

/** Of keys, or of records that hold them. An empty key names nothing: it stands for every row that is new. */
export const keysIn = (entries: unknown[] | null | undefined, keyName: string) =>
  (entries ?? []).map(entry => (isRecord(entry) ? entry[keyName] : entry) as Key).filter(Boolean)

export const masterDataRepository = {
  getAll: <Name extends MasterTable>(table: Name) => tableOf(table).toArray(),
  getAllPrimaryKeys: (table: MasterTable) => tableOf(table).toCollection().primaryKeys(),

  getByKey: <Name extends MasterTable>(table: Name, key: string, value: Key) =>
    tableOf(table).where(key).equals(value).toArray(),

  /** Members that a record lacks stay as they are stored. */
  addMasterData: <Name extends MasterTable>(data: (Partial<MasterRow[Name]> | null)[], name: Name) =>
    Database.transaction('rw', name, async () => {
      const rows = new Map<Key, MasterRow[Name]>()
      const keyName = keyNameOf(name)
      const keys = keysIn(data, keyName)
      for (const [index, row] of (await tableOf(name).bulkGet(keys)).entries())
        if (row) rows.set(keys[index]!, row)
      for (const record of data)
        for (const key of keysIn([record], keyName)) rows.set(key, { ...rows.get(key)!, ...record })
      await tableOf(name).bulkPut([...rows.values()])
    }),

  /** The ERP may name a number by its text, as the request did. */
  removeMasterData: (data: unknown[], table: MasterTable) =>
    Database.transaction('rw', table, async () => {
      const removed = new Set(keysIn(data, keyNameOf(table)).map(String))
      const held = await tableOf(table).toCollection().primaryKeys()
      await tableOf(table).bulkDelete(held.filter(key => removed.has(String(key))))
    }),
}
