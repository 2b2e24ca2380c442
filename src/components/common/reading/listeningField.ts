import { f7ready } from 'framework7-vue'
import { computed, nextTick, onBeforeUnmount, onMounted, shallowRef, watch } from 'vue'
import { goesOnWithReading, isCharacter } from '@/js/common/shell/keepScannerOffButtons'
import { usePage } from '@/js/common/pageStack'
import { refuseReading } from './refuseReading'

interface Field {
  input: () => HTMLInputElement | null
  isDisabled: () => boolean
  takeFocus: () => void
  clear: () => void
  submit: (codigo: string) => void
}

interface Adviser {
  element: () => Element | null
  advice: () => string | undefined
}
const advisers = new Set<Adviser>()

/** The one used last comes first. */
let fields: Field[] = []
const listener = shallowRef<Field>()

/** The keys of the reading so far, and the field in which they began. */
let burst: { text: string; field?: Field } | undefined

/** The kit moves whatever opens to the end of the app, so what follows the top popup or question lies over it. */
function isInFront(element: Element) {
  if (element.closest('[inert], .modal-out') || !element.getClientRects().length) return false
  const top = [...document.querySelectorAll(':is(.popup, .actions-modal).modal-in')].at(-1)
  return !top || !!(top.compareDocumentPosition(element) & Node.DOCUMENT_POSITION_FOLLOWING)
}

const fieldOf = (element: EventTarget | null) => fields.find(({ input }) => input() === element)

function isTypingElsewhere() {
  const focused = document.activeElement
  return !!focused?.matches(':read-write, select') && !fieldOf(focused) && isInFront(focused)
}

function fieldInFront() {
  const inFront = fields.filter(({ input }) => input() && isInFront(input()!))
  return inFront.find(field => !field.isDisabled()) ?? inFront[0]
}

const adviceInFront = () => [...advisers].find(({ element }) => element() && isInFront(element()!))?.advice()

const chooseSoon = () =>
  void nextTick(() => (listener.value = isTypingElsewhere() ? undefined : fieldInFront()))

/** A popup, or a host that empties its field, may come between two keys: half a code must never pass. */
function finishReading(field: Field | undefined, scanned: typeof burst) {
  if (scanned?.field !== field) scanned?.field?.clear()
  if (!field) return refuseReading(scanned?.text ?? '', adviceInFront())
  const typed = field.input()?.value ?? ''
  field.submit(scanned?.text.endsWith(typed) ? scanned.text : typed)
}

function onKey(event: KeyboardEvent) {
  const { key = '' } = event
  if (!goesOnWithReading()) burst = undefined
  const scanned = burst
  if (['Enter', 'Backspace', 'Delete'].includes(key)) burst = undefined
  if (!isCharacter(event) && key !== 'Enter') return

  if (!scanned && isTypingElsewhere()) return
  // Enter and the space bar by themselves belong to the button that has the focus.
  if (!scanned && !fieldOf(event.target) && (key === 'Enter' || key === ' ')) return

  const field = fieldInFront()
  if (key === 'Enter') {
    event.preventDefault()
    event.stopPropagation()
    return finishReading(field, scanned)
  }
  burst = { text: (scanned?.text ?? '') + key, field: scanned ? scanned.field : field }
  if (field) field.takeFocus()
  else event.preventDefault()
}

function onFocus({ target }: FocusEvent) {
  const field = fieldOf(target)
  if (field) fields = [field, ...fields.filter(other => other !== field)]
  chooseSoon()
}

/** The kit's work on each key of any field would add up to several frames before a scanner's Enter. */
const keepFromKit = (event: Event) => fieldOf(event.target) && event.stopPropagation()

f7ready(f7 => {
  for (const event of ['popupOpen', 'popupClose', 'actionsOpen', 'actionsClose'] as const)
    f7.on(event, chooseSoon)
})

let hearers = 0

/** While the component lives, a reading goes to the field in front, or is refused aloud when there is none. */
export function useScannerKeys() {
  onMounted(() => {
    hearers++
    document.addEventListener('keydown', onKey, true)
    window.addEventListener('input', keepFromKit, true)
    document.addEventListener('focusin', onFocus)
    document.addEventListener('focusout', chooseSoon)
  })
  onBeforeUnmount(() => {
    if (--hearers) return
    document.removeEventListener('keydown', onKey, true)
    window.removeEventListener('input', keepFromKit, true)
    document.removeEventListener('focusin', onFocus)
    document.removeEventListener('focusout', chooseSoon)
  })
}

/** For a page without a reading field, where reading again would not help: says what to do first. */
export function useScanAdvice(element: Adviser['element'], advice: Adviser['advice']) {
  const adviser = { element, advice }
  useScannerKeys()
  onMounted(() => advisers.add(adviser))
  onBeforeUnmount(() => advisers.delete(adviser))
}

/**
 * A hardware scanner types wherever the focus is. Of all reading fields exactly one gets its keys: that of the
 * topmost popup, or else of the page in front. Gives whether it is this one.
 */
export function useListeningField(field: Field) {
  const shownOrHidden = new ResizeObserver(chooseSoon)
  watch([usePage().isActive, field.isDisabled], chooseSoon)

  useScannerKeys()
  onMounted(() => {
    fields.push(field)
    shownOrHidden.observe(field.input()!)
  })
  onBeforeUnmount(() => {
    fields = fields.filter(other => other !== field)
    shownOrHidden.disconnect()
    chooseSoon()
  })

  return computed(() => listener.value === field)
}
