import type { WorkPartDetails } from '@tillora/common/reparaciones'
import { ref, shallowRef, watch } from 'vue'
import { useErpCall } from '@/composables/useErpCall'

/** One list of a part's articles. It loads again with each new reading of the part. */
export function useConsumptions<Row>(
  details: () => WorkPartDetails,
  call: (idParte: number) => Promise<Row[]>,
) {
  const erp = useErpCall()
  const rows = shallowRef<Row[]>()
  const hasFailed = ref(false)

  async function load() {
    const loaded = await erp.read(() => call(details().Id_ParteProduccion), {
      latest: 'rows',
      preloader: false,
      tellFailure: () => (hasFailed.value = true),
    })
    if (!loaded) return
    rows.value = loaded
    hasFailed.value = false
  }

  watch(details, load, { immediate: true })
  return { rows, hasFailed, load }
}
