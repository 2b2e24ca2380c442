import { f7ready } from 'framework7-vue'
import { computed, nextTick, onBeforeUnmount, onMounted, shallowRef, watch } from 'vue'
import { goesOnWithReading, isCharacter } from '@/js/common/shell/keepScannerOffButtons'
import { usePage } from '@/js/common/pageStack'
import { isInFront, takeOrRefuse, takerInFront, usePlace } from './readingPlaces'

interface Field {
  input: () => HTMLInputElement | null
  isDisabled: () => boolean
  takeFocus: () => void
  clear: () => void
  submit: (codigo: string) => void
  /** What was read last. It may have stayed there. */
  last?: string
}

/** The keys of the reading so far, and where they began: in a reading field, or in a text that they change. */
interface Burst {
  text: string
  field?: Field
  /** Its last keys are written with the next frame: one by one they would keep its Enter waiting. */
  isAhead?: boolean
  putTextBack?: () => void
  /** In a text: when its last key came, and the longest time between two. */
  lastAt?: number
  slowest?: number
}

/** The detail of the event "reading", which offers a scanned code to the text field in use. Taking it prevents it. */
export interface ReadingInText {
  codigo: string
  isWantedElsewhere: boolean
}

/** What comes in fewer keys may have been typed, unless it is digits at a pace that no hand keeps up: a short card. */
const SHORTEST_CODE = 5
const TYPED_MS = 50

/** The one used last comes first. */
let fields: Field[] = []
const listener = shallowRef<Field>()
let burst: Burst | undefined

const fieldOf = (element: EventTarget | null) => fields.find(({ input }) => input() === element)

/** The text field, or the choice, that the user is busy with. */
function textInUse() {
  const focused = document.activeElement as HTMLElement | null
  return focused?.matches(':read-write, select') && !fieldOf(focused) && isInFront(focused) ? focused : null
}

/** Gives the function that takes out again what a scanner writes there from now on. */
function holdText(text: HTMLElement) {
  const property = 'value' in text ? 'value' : 'innerHTML'
  const held = text as HTMLInputElement
  const { [property]: before, selectionStart, selectionEnd } = held
  return () => {
    if (text.matches(':disabled')) return // Meanwhile the screen has chosen something there.
    held[property] = before
    held.dispatchEvent(new Event('input', { bubbles: true }))
    // What is typed next replaces what was selected, and is not added to it.
    if (selectionStart != null) held.setSelectionRange(selectionStart, selectionEnd)
    if (text.matches('select')) held.dispatchEvent(new Event('change', { bubbles: true }))
  }
}

const textOf = (field: Field | undefined) => field?.input()?.value ?? ''

function writeAhead() {
  const input = burst?.isAhead && burst.field?.input()
  if (!input) return
  input.value = burst!.text
  burst!.isAhead = false
}

function fieldInFront() {
  const inFront = fields.filter(({ input }) => isInFront(input()))
  return inFront.find(field => !field.isDisabled()) ?? inFront[0]
}

const chooseSoon = () => void nextTick(() => (listener.value = textInUse() ? undefined : fieldInFront()))

/** A popup, or a host that empties its field, may come between two keys: half a code must never pass. */
function finishReading(scanned: Burst | undefined) {
  const field = fieldInFront()
  if (scanned?.field !== field) scanned?.field?.clear()
  const { text = '' } = scanned ?? {}
  if (!field) return takeOrRefuse(text)
  const typed = textOf(field)
  const isAfterLast = text.length >= SHORTEST_CODE && typed.replace(text, '') === field.last
  field.last = isAfterLast || text.length >= typed.length ? text : typed
  field.submit(field.last)
}

function finishReadingInText(text: HTMLElement, { text: codigo, putTextBack }: Burst) {
  putTextBack?.()
  const detail: ReadingInText = { codigo, isWantedElsewhere: !!fieldInFront() || !!takerInFront() }
  const offer = new CustomEvent('reading', { detail, bubbles: true, cancelable: true })
  if (text.dispatchEvent(offer)) finishReading({ text: codigo })
}

function stop(event: Event) {
  event.preventDefault()
  event.stopPropagation()
}

function onKeyInText(event: KeyboardEvent, text: HTMLElement, scanned: Burst | undefined) {
  const lastAt = event.timeStamp
  const slowest = Math.max(scanned?.slowest ?? 0, lastAt - (scanned?.lastAt ?? lastAt))
  if (event.key !== 'Enter') {
    const putTextBack = scanned?.putTextBack ?? holdText(text)
    burst = { text: (scanned?.text ?? '') + event.key, putTextBack, lastAt, slowest }
  } else if (
    scanned &&
    (scanned.text.length >= SHORTEST_CODE || (/^\d{2,}$/.test(scanned.text) && slowest < TYPED_MS))
  ) {
    stop(event)
    finishReadingInText(text, scanned)
  }
}

function onKey(event: KeyboardEvent) {
  const { key = '' } = event
  if (!goesOnWithReading() || (!isCharacter(event) && key !== 'Enter')) writeAhead()
  if (!goesOnWithReading()) burst = undefined
  const scanned = burst
  if (['Enter', 'Backspace', 'Delete'].includes(key)) burst = undefined
  if (!isCharacter(event) && key !== 'Enter') return

  const text = textInUse()
  if (text && (!scanned || scanned.putTextBack)) return onKeyInText(event, text, scanned)
  // Enter and the space bar by themselves belong to the button that has the focus.
  if (!scanned && !fieldOf(event.target) && (key === 'Enter' || key === ' ')) return

  if (key === 'Enter') {
    stop(event)
    scanned?.putTextBack?.()
    return finishReading(scanned)
  }
  const field = fieldInFront()
  const isAhead = !!field && scanned?.field === field && scanned.text.startsWith(textOf(field))
  burst = scanned ? { ...scanned, text: scanned.text + key, isAhead } : { text: key, field }
  field?.takeFocus()
  if (isAhead) requestAnimationFrame(writeAhead)
  if (isAhead || !field) event.preventDefault()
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

/** While the component lives, a reading is taken by what is in front, or refused aloud. */
export function useScannerKeys() {
  onMounted(() => {
    document.addEventListener('keydown', onKey, true)
    window.addEventListener('input', keepFromKit, true)
    document.addEventListener('focusin', onFocus)
    document.addEventListener('focusout', chooseSoon)
  })
  onBeforeUnmount(() => {
    document.removeEventListener('keydown', onKey, true)
    window.removeEventListener('input', keepFromKit, true)
    document.removeEventListener('focusin', onFocus)
    document.removeEventListener('focusout', chooseSoon)
  })
}

/**
 * A hardware scanner types wherever the focus is. Of all reading fields exactly one gets its keys: that of the
 * topmost popup, or else of the page in front. Gives whether it is this one.
 */
export function useListeningField(field: Field) {
  const shownOrHidden = new ResizeObserver(chooseSoon)
  usePlace({ element: field.input })
  watch([usePage().isActive, field.isDisabled], chooseSoon)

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
