import { computed, ref, watch } from 'vue'
import { afterNextPicture } from '@/js/utils/sleep'

/** A list that fills shows its top rows one picture before those that are still below the edge. */
export function useTopRowsFirst<Row>(rows: () => readonly Row[] | null | undefined, top: number) {
  const isWhole = ref(false)
  watch(
    () => !!rows()?.length,
    async hasRows => {
      isWhole.value = false
      if (!hasRows) return
      await afterNextPicture()
      isWhole.value = !!rows()?.length
    },
    { immediate: true },
  )
  return computed(() => rows()?.slice(0, isWhole.value ? undefined : top) ?? [])
}
