import { computed, ref, watch } from 'vue'
import { afterBusyTime } from '@/js/utils/sleep'

/** A list that fills shows its top rows at once. Those below the edge follow when the other lists have theirs. */
export function useTopRowsFirst<Row>(rows: () => readonly Row[] | null | undefined, top: number) {
  const isWhole = ref(false)
  watch(
    () => !!rows()?.length,
    async hasRows => {
      isWhole.value = false
      if (!hasRows) return
      await afterBusyTime(300)
      isWhole.value = !!rows()?.length
    },
    { immediate: true },
  )
  return computed(() => rows()?.slice(0, isWhole.value ? undefined : top) ?? [])
}
