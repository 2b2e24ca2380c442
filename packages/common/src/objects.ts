export const objectEntries = <T extends object>(o: T) =>
  Object.entries(o) as { [Key in keyof T]: [Key, T[Key]] }[keyof T][]

export const isRecord = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null && !Array.isArray(value)

export function deepFreeze<const T extends object>(table: T): T {
  for (const value of Object.values(table)) if (typeof value === 'object' && value) deepFreeze(value)
  return Object.freeze(table)
}

/** The members of all the records of a union, as one record. */
export type Merged<Union> = (Union extends unknown ? (each: Union) => void : never) extends (
  all: infer All,
) => void
  ? All
  : never

/** The list without those that were taken, one for one: it may hold two of the like. */
export function without<Item>(
  list: readonly Item[],
  taken: readonly Item[],
  areAlike: (one: Item, other: Item) => boolean,
) {
  const left = [...taken]
  return list.filter(item => {
    const at = left.findIndex(other => areAlike(item, other))
    if (at >= 0) left.splice(at, 1)
    return at < 0
  })
}

/** `Map.groupBy`, which older web views lack. */
export function groupBy<Item, Key>(items: readonly Item[], keyOf: (item: Item) => Key) {
  const groups = new Map<Key, Item[]>()
  for (const item of items) {
    const key = keyOf(item)
    if (!groups.get(key)?.push(item)) groups.set(key, [item])
  }
  return groups
}
