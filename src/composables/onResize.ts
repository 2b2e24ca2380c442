import { onBeforeUnmount, onMounted, type Ref } from 'vue'

/** Tells the size at first and after each change. It is 0 while a closed popup or tab hides the element. */
export function onResize(
  element: Readonly<Ref<HTMLElement | null>>,
  side: 'width' | 'height',
  tell: (size: number) => void,
) {
  let last: number | undefined
  const observer = new ResizeObserver(([entry]) => {
    const size = entry?.contentRect[side] ?? 0
    if (size !== last) tell((last = size))
  })
  onMounted(() => element.value && observer.observe(element.value))
  onBeforeUnmount(() => observer.disconnect())
}
