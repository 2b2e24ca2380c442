import { computed, reactive, ref } from 'vue'
import { t } from '@/js/i18n'
import { surfaceUnit } from '@/js/mappers/contracts/surface'
import { parseQuantity } from '@/js/utils/number'
import { numberError } from './numbers'

/** A surface as it is typed, in the ERP's unit, and as it is stored. */
export function useSurface(maxStored: () => number | undefined = () => undefined) {
  const { unit, decimals, shown, textOf } = surfaceUnit()

  const text = ref('')
  /** The ERP's own figure need not keep to the form's steps. While nobody touches it, it stays as it is. */
  const loaded = ref<number>()
  const isUntouched = computed(() => loaded.value !== undefined && text.value === textOf(loaded.value))

  return reactive({
    text,
    unit,
    textOf,
    label: computed(() => t('contracts.form.surfaceIn', { unit })),
    stored: computed(() =>
      isUntouched.value
        ? loaded.value!
        : Math.round((parseQuantity(text.value, !decimals) ?? 0) * 10 ** decimals),
    ),
    load(stored?: number | null) {
      loaded.value = stored ?? undefined
      text.value = stored == null ? '' : textOf(stored)
    },
    rule(typed: string) {
      const max = maxStored()
      if (!isUntouched.value)
        return numberError(typed, { min: shown(1), max: max == null ? undefined : shown(max), decimals })
    },
  })
}
