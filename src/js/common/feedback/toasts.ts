import { computed, shallowRef } from 'vue'
import type { RichToast } from './BkNotificationExSupport'

interface Toast {
  id: symbol
  text: string
  /** 0: until it is closed. */
  time: number
  isFailure?: boolean
  /** Drawn in place of the plain text. */
  rich?: RichToast
  timer?: ReturnType<typeof setTimeout>
}

const SHOWN_AT_ONCE = 4

const toasts = shallowRef<Toast[]>([])

/** Toasts stack up. When there is no room they wait, and their time runs from when they show. */
export const shownToasts = computed(() => toasts.value.slice(0, SHOWN_AT_ONCE))

function update(next: Toast[]) {
  toasts.value = next
  for (const toast of shownToasts.value)
    if (toast.time) toast.timer ??= setTimeout(closeToast, toast.time, toast.id)
}

export const closeToast = (id: symbol) => update(toasts.value.filter(toast => toast.id !== id))

export const closeFailure = (text: string) =>
  update(toasts.value.filter(toast => !toast.isFailure || toast.text !== text))

export const dropToasts = () => update([])

/**
 * A text that is said again while it still shows moves to the end and starts its time anew. What went wrong does not
 * wait behind dozens that went well.
 */
export function openToast(text: string, time: number, look?: Pick<Toast, 'rich' | 'isFailure'>) {
  const next = toasts.value.filter(toast => toast.text !== text)
  const behind = look?.isFailure ? next.findLastIndex(({ isFailure }) => isFailure) + 1 : next.length
  next.splice(Math.max(behind, SHOWN_AT_ONCE), 0, { id: Symbol(), text, time, ...look })
  update(next)
}
