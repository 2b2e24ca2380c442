import { shallowReactive } from 'vue'
import { useErpCall } from '@/composables/useErpCall'

/** Figures that a panel asks for once, when it is created. It shows a failure itself. */
export function useLoaded<Value extends object | null>(call: () => Promise<Value>) {
  const loaded = shallowReactive({ isLoading: true, hasFailed: false, value: undefined as Value | undefined })
  void useErpCall()
    .read(call, { background: true })
    .then(value => Object.assign(loaded, { isLoading: false, hasFailed: value === undefined, value }))
  return loaded
}
