import { computed, shallowRef } from 'vue'

interface Toast {
  id: symbol
  text: string
  time: number
  timer?: ReturnType<typeof setTimeout>
}

const SHOWN_AT_ONCE = 4

const toasts = shallowRef<Toast[]>([])

/** Toasts stack up. When there is no room they wait, and their time runs from when they show. */
export const shownToasts = computed(() => toasts.value.slice(0, SHOWN_AT_ONCE))

function update(next: Toast[]) {
  toasts.value = next
  for (const toast of shownToasts.value)
    toast.timer ??= setTimeout(() => update(toasts.value.filter(other => other !== toast)), toast.time)
}

/** A text that is said again while it still shows moves to the end and starts its time anew. */
export const openToast = (text: string, time: number) =>
  update([...toasts.value.filter(toast => toast.text !== text), { id: Symbol(), text, time }])
