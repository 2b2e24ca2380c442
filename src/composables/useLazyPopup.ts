import { nextTick, onScopeDispose, ref, shallowReactive, watch, type Component } from 'vue'
import { alertConnectionFailed } from '@/js/common/erp/failures'
import { takeFailedCode } from '@/js/common/failedCode'
import { useErpReads } from './useErpReads'

/**
 * A popup that is loaded and mounted on first use, so that its page opens fast, and whose answer can be awaited.
 * `mayRestart`: the app may start anew to get its code, as its page holds nothing that would be lost.
 */
export function useLazyPopup<Content extends Component>(
  load: () => Promise<{ default: Content }>,
  { mayRestart = false } = {},
) {
  const { read } = useErpReads()
  const opened = ref(false)
  let settle: ((answer?: unknown) => void) | undefined

  function tellFailure(error: unknown) {
    void alertConnectionFailed(error)
    if (mayRestart) void takeFailedCode(load, error)
  }

  const popup = shallowReactive({
    /** For `<component :is>`. Undefined until the first opening. */
    is: undefined as Content | undefined,
    get opened() {
      return opened.value
    },
    set opened(value) {
      opened.value = value
    },
    /** Whether it could be loaded. It is mounted closed: forms fill themselves when they are opened. */
    async mount() {
      popup.is ??= (await read(load, { tellFailure }))?.default
      await nextTick()
      return !!popup.is
    },
    /** Gives the answer, or undefined when it is closed in any other way. */
    async open<Answer = void>() {
      if (!(await popup.mount())) return
      settle?.()
      opened.value = true
      return new Promise<Answer | undefined>(resolve => (settle = resolve as typeof settle))
    },
    close: () => void (opened.value = false),
    answer(answer: unknown) {
      settle?.(answer)
      opened.value = false
    },
  })

  watch(opened, isOpen => isOpen || settle?.())
  onScopeDispose(() => settle?.())
  return popup
}
