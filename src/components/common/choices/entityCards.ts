import { valueAt } from '@/js/utils/valueAt'

export interface EntitySelectionItem {
  Id?: unknown
  Codigo?: unknown
  checked?: boolean
}

/** One card per entity, in the order of the list. Its first entry stands for it. */
export function cardsOf<Entry extends EntitySelectionItem>(entries: Entry[]) {
  const cards = new Map<string, { key: string; entry: Entry; count: number }>()
  for (const entry of entries) {
    const key = 'Id' in entry ? `Id ${entry.Id}` : `Codigo ${entry.Codigo}`
    const card = cards.get(key) ?? { key, entry, count: 0 }
    card.count++
    cards.set(key, card)
  }
  return [...cards.values()]
}

/** A name that stands alone is taken whole; among several, a dot leads one level down. */
export function titleOf(entry: object, names: string[], separator: string) {
  const valueOf = (name: string) =>
    names.length === 1 ? Reflect.get(entry, name) : valueAt(entry, name.split('.', 2).join('.'))
  return names
    .map(valueOf)
    .filter(part => part != null)
    .join(separator)
}
