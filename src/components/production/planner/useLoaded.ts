import { shallowReactive } from 'vue'
import { useErpCall } from '@/composables/useErpCall'

/** Figures that a panel asks for when it is created, and again by `load`. It shows a failure itself. */
export function useLoaded<Value extends object | null>(call: () => Promise<Value>) {
  const { read } = useErpCall()
  const loaded = shallowReactive({
    isLoading: true,
    hasFailed: false,
    value: undefined as Value | undefined,
    async load() {
      loaded.isLoading = true
      const value = await read(call, { background: true })
      Object.assign(loaded, { isLoading: false, hasFailed: value === undefined, value })
    },
  })
  void loaded.load()
  return loaded
}
