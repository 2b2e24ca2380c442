import { ref, shallowRef, watch } from 'vue'
import { useErpCall } from '@/composables/useErpCall'

/** One list of a part's articles. It loads again with each new reading of the part. */
export function useConsumptions<Row>(
  part: () => { Id_ParteProduccion: number },
  call: (idParte: number) => Promise<Row[]>,
) {
  const erp = useErpCall()
  const rows = shallowRef<Row[]>()
  const hasFailed = ref(false)

  async function load() {
    const loaded = await erp.read(() => call(part().Id_ParteProduccion), {
      latest: 'rows',
      preloader: false,
      tellFailure: () => (hasFailed.value = true),
    })
    if (!loaded) return
    rows.value = loaded
    hasFailed.value = false
  }

  watch(part, load, { immediate: true })
  return { rows, hasFailed, load }
}
