import type { StateTree } from 'pinia'
import type {} from 'pinia-plugin-persistedstate'
import { markRaw } from 'vue'

/** Thousands of rows that are replaced whole, never changed. */
export type MasterList<Row> = readonly Readonly<Row>[]

const jsonOfLists = new WeakMap<object, string>()

/** Otherwise every change of the store would walk through all these rows, and turn them into JSON again. */
export function masterList<Row>(rows: Row[] | null): MasterList<Row> | null {
  if (rows) jsonOfLists.set(markRaw(rows), JSON.stringify(rows))
  return rows
}

/** Plain JSON of the whole state, in which the text of a master list is made only once. */
export const serializerWithMasterLists = (fields: string[]) => ({
  serialize(state: StateTree) {
    const members = Object.entries(state).map(
      ([field, value]) => `"${field}":${jsonOfLists.get(value) ?? JSON.stringify(value ?? null)}`,
    )
    return `{${members.join()}}`
  },
  deserialize(json: string) {
    const state: StateTree = JSON.parse(json)
    for (const field of fields) masterList(state[field])
    return state
  },
})
