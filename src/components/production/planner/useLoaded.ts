import { shallowReactive } from 'vue'
import { useErpCall } from '@/composables/useErpCall'

/** Figures that a panel asks for once, when it is created. A failure is only logged. */
export function useLoaded<Value>(call: () => Promise<Value>) {
  const loaded = shallowReactive({ isLoading: true, value: undefined as Value | undefined })
  void useErpCall()
    .read(call, { background: true })
    .then(value => Object.assign(loaded, { isLoading: false, value }))
  return loaded
}
