import { nextTick, ref } from 'vue'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { t } from '@/js/i18n'
import { sleep } from '@/js/utils/sleep'
import type { SearchProps } from './searchTypes'
import type { Search } from './useSearch'
import type { SearchChoice } from './useSearchChoice'

const REFOCUS_MS = 100
/** By then, whoever goes on typing in the next field has begun. */
const TYPE_ON_MS = 700

/** What is marked, as a field's text is when the cursor comes, has not been typed. */
function isTyping() {
  const { value, selectionStart, selectionEnd } = document.activeElement as Partial<HTMLInputElement>
  return !!value && selectionStart === selectionEnd
}

/** What the user does with the field's text: typing, confirming, leaving and clearing it. */
export function useSearchInput<T>(
  props: SearchProps<T>,
  bar: () => { focus: (markText: boolean) => void } | null,
  { text, isLocked, isListOpen, clear }: SearchChoice<T>,
  { GetEntity, searchText }: Search<T>,
) {
  const hasFocus = ref(false)
  const isFocusComing = ref(false)
  let isHidingKeyboard = false

  /** An input that was unlocked just now takes the focus only once it is drawn so. */
  async function focus() {
    await nextTick()
    bar()?.focus(true)
  }

  async function focusSoon() {
    isFocusComing.value = true
    const before = text.value
    await sleep(REFOCUS_MS)
    const isTyped = !!text.value && text.value !== before // The next key would replace it.
    if (!isTyped) await focus()
    isFocusComing.value = false
  }

  /** After a search in vain. Many type on before they see that, and a price would become a buyer's code. */
  async function focusAgain() {
    isFocusComing.value = true
    const next = document.activeElement
    await sleep(next === document.body ? REFOCUS_MS : TYPE_ON_MS)
    if (document.activeElement === next && !isTyping()) await focus()
    isFocusComing.value = false
  }

  async function Clear(autofocus = false, noEmitEvent = false) {
    clear(!noEmitEvent)
    if (autofocus) await focusSoon()
  }

  function hideKeyboard() {
    isHidingKeyboard = true
    ;(document.activeElement as HTMLElement | null)?.blur()
    isHidingKeyboard = false
  }

  function validate({ refocus = false, isScanned = false, code = '' } = {}) {
    hideKeyboard()
    return searchText({ isScanned, code }, refocus ? focusAgain : undefined)
  }

  function EventSearchButton() {
    if (text.value.length < props.minTextSearch!) {
      BkNotification.Failure(t('searchEntityERP.minTextSearchToastText', { count: props.minTextSearch }))
      bar()?.focus(false)
    } else if (text.value) void validate()
    else {
      hideKeyboard() // What was typed elsewhere is finished.
      void GetEntity()
    }
  }

  function EventTextDone() {
    if (text.value && !isLocked.value && !isHidingKeyboard)
      void validate({ refocus: props.autoFocusOnEmptySearchResult })
  }

  function EventLeave() {
    hasFocus.value = false
    // The tap that leaves it for its own list is on a row, which a further search would cover.
    if (props.controlBlur && !isListOpen.value) EventTextDone()
  }

  return {
    hasFocus,
    isFocusComing,
    focus,
    focusAgain,
    Clear,
    hideKeyboard,
    validate,
    EventSearchButton,
    EventTextDone,
    EventLeave,
  }
}
