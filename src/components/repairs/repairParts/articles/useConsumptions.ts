import { watch } from 'vue'
import { useLoadedList } from '@/composables/useLoadedList'
import { asListOrNone } from '@/js/services/asListOrNone'

/** One list of a part's articles, which loads again with each new reading of the part. */
export function useConsumptions<Row>(
  part: () => { Id_ParteProduccion: number },
  call: (idParte: number) => Promise<Row[]>,
) {
  const list = useLoadedList(({ read }, options) =>
    read(() => asListOrNone(call(part().Id_ParteProduccion)), options),
  )
  watch(part, list.reload, { immediate: true })
  return list
}
