import { readRecord, webStorage } from '@tillora/common/storage/webStorage'
import type { PersistenceOptions } from 'pinia-plugin-persistedstate'
import { markRaw, toRaw, watch } from 'vue'

/** Thousands of rows that are replaced whole, never changed. */
export type MasterList<Row> = readonly Readonly<Row>[]

/** Otherwise every change of the store would walk through all these rows. */
export const masterList = <Row>(rows: Row[] | null): MasterList<Row> | null => rows && markRaw(rows)

/**
 * Each master list is kept under a key of its own. In the store's record, every change of a selection would
 * write a megabyte or two again, and a list too big for the storage would take the selections with it.
 */
export const withMasterListsApart = (
  fields: string[],
): Pick<PersistenceOptions, 'serializer' | 'afterHydrate'> => ({
  serializer: {
    serialize: state =>
      JSON.stringify({ ...toRaw(state), ...Object.fromEntries(fields.map(field => [field, undefined])) }),
    deserialize: JSON.parse,
  },
  afterHydrate({ store }) {
    const keyOf = (field: string) => `${store.$id}.${field}`
    const fromEarlierVersion: string[] = []
    for (const field of fields) {
      const stored = readRecord(keyOf(field))
      if (!stored && store.$state[field]) fromEarlierVersion.push(field)
      const rows: unknown = stored ? stored.rows : store.$state[field]
      store.$state[field] = Array.isArray(rows) ? masterList(toRaw(rows)) : null
    }
    // First make room: the storage may not hold a list both in the record and under its own key.
    if (fromEarlierVersion.length) store.$persist()
    for (const field of fields)
      watch(
        () => store.$state[field],
        rows => webStorage.setItem(keyOf(field), JSON.stringify({ rows })),
        { immediate: fromEarlierVersion.includes(field) },
      )
  },
})
