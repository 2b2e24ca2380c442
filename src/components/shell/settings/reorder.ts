/** Positions in the list that is shown. */
export interface Move {
  from: number
  to: number
}

/** Items that the order lacks are left out. */
export const inStoredOrder = <Item extends { key: string }>(items: Item[], order: string[]) =>
  [...new Set(order)].flatMap(key => items.filter(item => item.key === key))

/** The keys that are shown change places among themselves; those of another user's pages stay where they are. */
export function reorder(order: string[], shown: string[], { from, to }: Move) {
  const moved = [...shown]
  moved.splice(to, 0, ...moved.splice(from, 1))
  return [...new Set(order)].map(key => moved[shown.indexOf(key)] ?? key)
}
