/**
 * Puts all matches first, keeps the order within both groups and leaves `items` unchanged.
 */
export const moveItemToFrontByProp = <Item, Prop extends keyof Item>(
  items: readonly Item[],
  value: Item[Prop],
  prop: Prop,
) => [...items.filter(item => item[prop] === value), ...items.filter(item => item[prop] !== value)]
