import { nextTick, ref } from 'vue'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'

/** Gives the text that says what is wrong with its field, or nothing. */
type Rule = () => string | false | null | undefined

let forms = 0

/**
 * What a form lacks, with one rule for each field, in the order in which they are told. Nothing is marked before
 * the first `check`; from then on a field loses its mark as soon as it is put right.
 */
export function useFieldErrors<Field extends string>(rules: Record<Field, Rule>) {
  const form = ++forms
  const isChecked = ref(false)
  const idOf = (field: Field) => `form-${form}-${field}`

  /** Whether all is well. If not, the first fault is told and its field comes into sight. */
  function check({ toast = true } = {}) {
    const faulty = (Object.keys(rules) as Field[]).find(field => rules[field]())
    isChecked.value = !!faulty
    if (!faulty) return true
    if (toast) BkNotification.Failure(rules[faulty]() || '')
    void nextTick(() => document.getElementById(idOf(faulty))?.scrollIntoView({ block: 'nearest' }))
    return false
  }

  return {
    check,
    /** For a form that opens anew. */
    reset: () => void (isChecked.value = false),
    /** The props of the `FormField` around that field. */
    of: (field: Field) => ({
      id: idOf(field),
      error: (isChecked.value && rules[field]()) || undefined,
      isChecked: isChecked.value,
    }),
  }
}
