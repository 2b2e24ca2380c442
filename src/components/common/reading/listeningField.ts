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

/** A code, or what the user writes into a text: only an Enter that comes soon tells them apart. */
interface CodeInText {
  began: 'inText'
  keys: string
  putTextBack: () => void
  lastKeyAt: number
  longestPause: number
}

interface CodeInField {
  began: 'inField'
  keys: string
  /** Undefined: none was in front. */
  field: Field | undefined
  /** The field gets the last keys with the next frame: one by one they would keep the Enter waiting. */
  isAhead: boolean
}

/** The detail of the event "reading", which offers a scanned code to the text field in use. Taking it prevents it. */
export interface ReadingInText {
  codigo: string
  isWantedElsewhere: boolean
}

const SHORTEST_CODE = 5
/** Between two keys. No hand is faster all the time. */
const TYPED_MS = 50

/** The one used last comes first. */
let fields: Field[] = []
const listener = shallowRef<Field>()
/** The code whose Enter has not come yet. */
let code: CodeInText | CodeInField | undefined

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
  if (code?.began !== 'inField' || !code.isAhead) return
  const input = code.field?.input()
  if (input) input.value = code.keys
  code.isAhead = false
}

function fieldInFront() {
  const inFront = fields.filter(({ input }) => isInFront(input()))
  return inFront.find(field => !field.isDisabled()) ?? inFront[0]
}

const chooseSoon = () => void nextTick(() => (listener.value = textInUse() ? undefined : fieldInFront()))

/** A popup, or a host that empties its field, may come between two keys: half a code must never pass. */
function finishReading(keys: string, firstField?: Field) {
  const field = fieldInFront()
  if (firstField !== field) firstField?.clear()
  if (!field) return takeOrRefuse(keys)
  const typed = textOf(field)
  const isAfterLast = keys.length >= SHORTEST_CODE && typed.replace(keys, '') === field.last
  field.last = isAfterLast || keys.length >= typed.length ? keys : typed
  field.submit(field.last)
}

function offerInText(text: HTMLElement, codigo: string) {
  const detail: ReadingInText = { codigo, isWantedElsewhere: !!fieldInFront() || !!takerInFront() }
  const offer = new CustomEvent('reading', { detail, bubbles: true, cancelable: true })
  if (text.dispatchEvent(offer)) finishReading(codigo)
}

/** Fewer keys may have been typed, unless they are digits at a scanner's pace: a worker's card. */
const isScanned = (keys: string, longestPause: number) =>
  keys.length >= SHORTEST_CODE || (/^\d{2,}$/.test(keys) && longestPause < TYPED_MS)

function stop(event: Event) {
  event.preventDefault()
  event.stopPropagation()
}

function onKeyInText(event: KeyboardEvent, text: HTMLElement, before: CodeInText | undefined) {
  const lastKeyAt = event.timeStamp
  const longestPause = before ? Math.max(before.longestPause, lastKeyAt - before.lastKeyAt) : 0
  if (event.key !== 'Enter') {
    const keys = (before?.keys ?? '') + event.key
    const putTextBack = before?.putTextBack ?? holdText(text)
    code = { began: 'inText', keys, putTextBack, lastKeyAt, longestPause }
  } else if (before && isScanned(before.keys, longestPause)) {
    stop(event)
    before.putTextBack()
    offerInText(text, before.keys)
  }
}

function onCharacter(event: KeyboardEvent, before: typeof code) {
  const field = fieldInFront()
  const keys = (before?.keys ?? '') + event.key
  const goesOnInField = before?.began === 'inField' && before.field === field
  const isAhead = !!field && goesOnInField && before.keys.startsWith(textOf(field))
  if (before?.began === 'inText') code = { ...before, keys }
  else code = { began: 'inField', keys, field: before ? before.field : field, isAhead }
  field?.takeFocus()
  if (isAhead) requestAnimationFrame(writeAhead)
  if (isAhead || !field) event.preventDefault()
}

function onKey(event: KeyboardEvent) {
  const { key = '' } = event
  const isOfCode = isCharacter(event) || key === 'Enter'
  if (!goesOnWithReading() || !isOfCode) writeAhead()
  if (!goesOnWithReading()) code = undefined
  const before = code
  if (['Enter', 'Backspace', 'Delete'].includes(key)) code = undefined
  if (!isOfCode) return

  const text = textInUse()
  if (text && before?.began !== 'inField') return onKeyInText(event, text, before)
  // Enter and the space bar by themselves belong to the button that has the focus.
  if (!before && !fieldOf(event.target) && (key === 'Enter' || key === ' ')) return
  if (key !== 'Enter') return onCharacter(event, before)
  stop(event)
  if (before?.began === 'inText') before.putTextBack()
  finishReading(before?.keys ?? '', before?.began === 'inField' ? before.field : undefined)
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
