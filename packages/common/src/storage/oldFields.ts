import { readRecord } from './webStorage'

/** For each stored record of an earlier version: the dotted path of a field, and the name that it has now. */
export type OldFields<Name extends string> = Record<string, Record<string, Name>>

const getNestedValue = (record: unknown, path: string) =>
  path.split('.').reduce((value, step) => (value as Record<string, unknown> | null)?.[step], record)

/** The values found, by their new names. An unreadable record costs only its own fields. */
export function readOldFields(table: OldFields<string>) {
  const values: Record<string, unknown> = {}
  for (const [storageKey, fields] of Object.entries(table)) {
    const record = readRecord(storageKey)
    for (const [path, name] of Object.entries(fields)) {
      const value = getNestedValue(record, path)
      if (value !== undefined) values[name] = value
    }
  }
  return values
}
