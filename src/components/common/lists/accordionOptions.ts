import { valueAt } from '@/js/utils/valueAt'

/** What the accordion reads and writes on the owner's records. */
export interface SubItem {
  checked?: boolean
  disabled?: boolean
}

export interface Group<Item> {
  /** The first member's value of the key path's first field. */
  // eslint-disable-next-line @typescript-eslint/no-explicit-any -- A path does not tell its type.
  group: any
  items: Item[]
}

export type OptionOf<Item, IsGrouped> = IsGrouped extends true ? Group<Item> : Item
export type SubItemOf<Item, ListName, IsGrouped> = IsGrouped extends true
  ? Item
  : NonNullable<Item[ListName & keyof Item]> extends readonly (infer Sub)[]
    ? Sub
    : never

export interface AccordionProps<Item, ListName, IsGrouped> {
  items?: readonly Item[] | null
  /** The option's field that holds its sub-items. */
  nameElementItem?: ListName
  /** In place of every option's own title. */
  title?: string
  titleOption?: string
  titleSubOption?: string
  /** A field of the option, or else a text that the count follows. */
  checkboxRowTitle?: string
  /** Only the option at `openedIndex` starts open. */
  closed?: boolean
  openedIndex?: number | null
  primary?: string
  secondary?: string
  fontColor?: string
  badgeTextColor?: string
  chevronSide?: 'left' | 'right'
  afterTitle?: boolean
  showBadge?: boolean
  functionCountBadge?: (option: OptionOf<Item, IsGrouped>) => string | number
  showCheckbox?: boolean
  afterIcon?: boolean
  disabledBtnOptionsNoItemsSelected?: boolean
  uncheckAllItemsOnEventAccordionClose?: boolean
  mostrarBuscador?: boolean
  /** What the search bar holds when it appears. */
  startText?: string
  searchInProps?: readonly string[]
  /** No check-all during a search. */
  searchWithCheckbox?: boolean
  groupItems?: IsGrouped & boolean
  groupKey?: string | number
  virtualList?: boolean
}

const LAST_RANK = 2 ** 32 - 1
const rankOf = (key: string) => (/^(0|[1-9]\d*)$/.test(key) ? Math.min(Number(key), LAST_RANK) : LAST_RANK)

/** Groups with a whole number as key come first, in its order; the others as their first members do. */
export function groupByPath<Item>(items: readonly Item[], path: string): Group<Item>[] {
  const [firstField = ''] = path.split('.')
  const groups = new Map<string, Group<Item>>()
  for (const item of items) {
    const key = String(valueAt(item, path))
    const group = groups.get(key) ?? { group: valueAt(item, firstField), items: [] }
    groups.set(key, group)
    group.items.push(item)
  }
  return [...groups].sort(([a], [b]) => rankOf(a) - rankOf(b)).map(([, group]) => group)
}

/** What a search reads of a record: a line for each path, so that no match spans two. */
export const searchTextOf = (item: unknown, paths: readonly string[]) =>
  paths
    .map(path => valueAt(item, path))
    .filter(value => typeof value === 'string' || typeof value === 'number')
    .join('\n')
    .toLowerCase()
