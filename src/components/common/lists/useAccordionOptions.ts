import { computed, reactive, ref, toRaw, watch } from 'vue'
import { valueAt } from '@/js/utils/valueAt'
import { groupByPath, searchTextOf, type AccordionProps, type SubItem } from './accordionOptions'

type Settings = Omit<AccordionProps<object, string, boolean>, 'functionCountBadge'>

export interface ShownOption {
  key: string | number
  option: object
  /** What the search leaves. Undefined: the option has no content. */
  subItems?: SubItem[]
}

/** Which options an accordion shows, with which sub-items, and which of them are open. */
export function useAccordionOptions(settings: Settings) {
  const searchValue = ref('')
  const listName = () => settings.nameElementItem ?? 'items'

  const options = computed(() => {
    // Ticks have to show also on records that the owner has not made reactive.
    const items = reactive((settings.items ?? []) as object[])
    const path = settings.groupItems ? String(settings.groupKey ?? '') : ''
    const ids = new Set<unknown>([undefined, null])
    return (path ? groupByPath(items, path) : items).map((option, index): ShownOption => {
      const id = valueAt(option, 'Id')
      const key = ids.has(id) ? index : `#${id}`
      ids.add(id)
      return { key, option, subItems: (valueAt(option, listName()) as SubItem[] | null) ?? undefined }
    })
  })

  // Made at a search's first keystroke: reading thousands of records at each one, or watching them, would stall.
  const isSearching = computed(() => !!searchValue.value)
  const searchTexts = computed(() => {
    const paths = settings.searchInProps ?? []
    if (!isSearching.value) return []
    return options.value.map(({ subItems = [] }) => subItems.map(item => searchTextOf(toRaw(item), paths)))
  })

  const shown = computed(() => {
    const wanted = searchValue.value.toLowerCase()
    const allTexts = searchTexts.value
    if (!wanted) return options.value
    return options.value.map(({ key, option, subItems: all = [] }, index): ShownOption => {
      const texts = allTexts[index] ?? []
      const subItems = all.filter((_, position) => texts[position]?.includes(wanted))
      return { key, option: { ...option, [listName()]: subItems }, subItems }
    })
  })

  // Spread, so that each list is watched as a whole and not place by place.
  const allSubItems = computed(() => options.value.flatMap(({ subItems = [] }) => [...subItems]))

  // The owner's rule sets an option's state whenever its outcome changes; in between the user does.
  const openKeys = reactive(new Set<ShownOption['key']>())
  watch(
    () =>
      new Map(
        options.value.map(({ key }, index) => [key, !settings.closed || index === settings.openedIndex]),
      ),
    (rule, before) => {
      for (const [key, isOpen] of rule)
        if (isOpen !== before?.get(key)) openKeys[isOpen ? 'add' : 'delete'](key)
    },
    { immediate: true },
  )

  function ElementOpen(id: string | number) {
    const found = options.value.find(
      ({ option }, index) => String(valueAt(option, 'Id') ?? index) === String(id),
    )
    return !!found && openKeys.has(found.key)
  }

  return { searchValue, shown, allSubItems, openKeys, ElementOpen }
}
