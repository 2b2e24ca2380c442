import { computed, ref, shallowRef, type Ref } from 'vue'

export interface DialogButton {
  text: string
  /** The main answer; "danger" when it loses something. */
  look?: 'main' | 'danger'
}

export interface DialogField {
  value: string
  inputmode?: 'text' | 'numeric' | 'decimal'
}

export interface Dialog {
  kind: 'preloader' | 'alert' | 'question'
  title?: string
  text?: string
  /** In place of `text`. Already cleaned. */
  markup?: string
  /** What the user types goes into it. */
  field?: DialogField
  /** Below a preloader's text: how far the work has come. */
  progress?: Ref<string>
  buttons?: DialogButton[]
  vertical?: boolean
  /** For a preloader whose work may have to ask something: any other dialog shows before it. */
  makesWay?: boolean
  /** The user has ended it: by the button with this index, or by going back. */
  onAnswer?: (button?: number) => void
}

const DOUBLE_TAP_MS = 300
const UNTIL_SEEN_MS = 600
/** With a slow reply, what a tap opens comes as late as this. */
const TAP_OPENS_WITHIN_MS = 2000

const queue = shallowRef<(Dialog & { id: symbol })[]>([])
let shieldTimer: ReturnType<typeof setTimeout>
let placeTimer: ReturnType<typeof setTimeout>
let lastTap = { clientX: 0, clientY: 0, timeStamp: -Infinity }
addEventListener('pointerdown', tap => (lastTap = tap), true)

/** One shows at a time; the others wait in order. */
export const shownDialog = computed(() => queue.value.find(({ makesWay }) => !makesWay) ?? queue.value[0])

/** The second tap of a double tap must reach neither the dialog nor what a quick reply puts in its place. */
export const tapsAreShielded = ref(false)
/** Where one more tap is kept off for longer than elsewhere. */
export const shieldedPlace = ref<string>()

export function shieldTaps() {
  tapsAreShielded.value = true
  clearTimeout(shieldTimer)
  shieldTimer = setTimeout(() => (tapsAreShielded.value = false), DOUBLE_TAP_MS)
}

/** After a write or removal: some tap once more before they have seen that it is done. Elsewhere the next tap counts. */
export function shieldUntilSeen() {
  shieldTaps()
  shieldLastPlace()
}

function shieldLastPlace() {
  shieldedPlace.value = `circle(60px at ${lastTap.clientX}px ${lastTap.clientY}px)`
  clearTimeout(placeTimer)
  placeTimer = setTimeout(() => (shieldedPlace.value = undefined), UNTIL_SEEN_MS)
}

/** When a tap, and no reading, has brought something under the finger: on a slow tablet the second half of a double tap is late. */
export function shieldLateTap() {
  if (performance.now() - lastTap.timeStamp < TAP_OPENS_WITHIN_MS) shieldLastPlace()
}

/** Gives the function that takes this dialog away, shown or waiting, and never another one. */
export function openDialog(dialog: Dialog) {
  const id = Symbol(dialog.kind)
  queue.value = [...queue.value, { ...dialog, id }]
  shieldTaps()
  return () => void (queue.value = queue.value.filter(waiting => waiting.id !== id))
}

/** Without a button it is the back key. False when no dialog shows. */
export function answerDialog(button?: number) {
  const shown = shownDialog.value
  if (!shown) return false
  queue.value = queue.value.filter(waiting => waiting !== shown)
  shieldTaps()
  shown.onAnswer?.(button)
  return true
}

/** Unanswered, so that what waits for a question never goes on. */
export const dropDialogs = () => void (queue.value = [])

export const isWaiting = (test: (dialog: Dialog) => boolean) => queue.value.some(test)
