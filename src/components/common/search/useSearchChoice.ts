import { onMounted, ref, shallowRef, watch } from 'vue'
import { t } from '@/js/i18n'
import { displayText, isSameRecord } from './searchRecords'
import type { SearchProps } from './searchTypes'

interface Listeners<T> {
  onSelection: (entity: T | null) => void
  onSelectedElements: (entities: T[]) => void
  /** Something was chosen or cleared, so a search under way is of no use any more. */
  onSettled: () => void
}

export type SearchChoice<T> = ReturnType<typeof useSearchChoice<T>>

/** The text of a search field and what is chosen in it. */
export function useSearchChoice<T>(props: SearchProps<T>, listeners: Listeners<T>) {
  const text = ref('')
  /** Undefined from the start of a search until something is chosen or cleared. */
  const selection = shallowRef<T | null | undefined>(null)
  const checkedList = shallowRef<T[]>([])
  const isChosen = ref(false)
  const isLocked = ref(false)
  const isListOpen = ref(false)

  function settle(chosen: boolean) {
    isChosen.value = isLocked.value = chosen
    isListOpen.value = false
    listeners.onSettled()
  }

  function showCount(count: number) {
    if (count === 1) text.value = t('searchEntityERP.multiSelection.searchField.single')
    if (count > 1) text.value = t('searchEntityERP.multiSelection.searchField.multiple', { count })
  }

  function choose(entity: T, emitEvent = false) {
    selection.value = entity
    text.value = displayText(entity, props.propertyEntityShownInput, props.separationCharacter)
    settle(true)
    if (emitEvent) listeners.onSelection(entity)
  }

  function chooseSeveral(entities: T[], emitEvent: boolean) {
    checkedList.value = entities
    showCount(entities.length)
    settle(true)
    if (emitEvent) listeners.onSelectedElements([...entities])
  }

  function clear(emitEvent: boolean) {
    const wasChosen = isChosen.value
    text.value = ''
    selection.value = null
    checkedList.value = []
    settle(false)
    if (!emitEvent) return
    if (!props.multiSelection) listeners.onSelection(null)
    else if (wasChosen) listeners.onSelectedElements([])
  }

  /** A screen that hands the choice back as the default does not hear of it twice. */
  function followDefault(entity?: T | null) {
    if (entity) choose(entity, props.emitEvetChangeDefaultValue && !isSameRecord(entity, selection.value))
    else if (selection.value) clear(!!props.emitEvetChangeDefaultValue)
  }

  watch(() => props.defaultValue, followDefault)
  onMounted(() => {
    if (!props.multiSelection && !selection.value) listeners.onSelection(null)
    if (props.multiSelectionSelectedNum) {
      showCount(props.multiSelectionSelectedNum)
      isChosen.value = true
    }
    if (props.defaultValue) followDefault(props.defaultValue)
  })

  return { text, selection, checkedList, isChosen, isLocked, isListOpen, choose, chooseSeveral, clear }
}
