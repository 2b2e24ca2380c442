import { shallowRef, ref, watch } from 'vue'
import { useErpCall } from '@/composables/useErpCall'

/** A list that follows `key`. `request` gives nothing while there is nothing to ask for. */
export function useLoadedList<Row>(key: () => unknown, request: () => Promise<Row[]> | null) {
  const erp = useErpCall()
  const rows = shallowRef<Row[]>()
  const hasFailed = ref(false)

  async function reload() {
    rows.value = undefined
    hasFailed.value = false
    const tellFailure = () => (hasFailed.value = true)
    const loaded = await erp.read(async () => (await request()) ?? [], {
      latest: 'rows',
      preloader: false,
      tellFailure,
    })
    if (loaded) rows.value = loaded
  }
  watch(key, reload, { immediate: true })

  return { rows, hasFailed, reload }
}
