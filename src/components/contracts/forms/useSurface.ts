import { webStorage } from '@tillora/common/storage/webStorage'
import { computed, reactive, ref } from 'vue'
import { t } from '@/js/i18n'
import { formatTypedNumber, parseQuantity, roundTo } from '@/js/utils/number'
import { numberError } from './numbers'

/** A surface as it is typed, in the ERP's unit, and as it is stored: in square metres where that is hectares. */
export function useSurface(maxStored: () => number | undefined = () => undefined) {
  const unit = webStorage.getItem('unidadSuperficie') || 'm²'
  const decimals = unit === 'Ha' ? 4 : 0
  const shown = (stored: number) => roundTo(stored / 10 ** decimals, 8)
  const textOf = (stored: number) => formatTypedNumber(shown(stored), 8)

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
