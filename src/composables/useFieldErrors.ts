import {
  getCurrentInstance,
  inject,
  nextTick,
  onUnmounted,
  provide,
  ref,
  type InjectionKey,
  type Ref,
} from 'vue'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'

/** Gives the text that says what is wrong with its field, or nothing. */
type Rule = () => string | false | null | undefined

interface Checked {
  fault: Rule
  element: () => Element | null
}

const FORM: InjectionKey<{ isChecked: Ref<boolean>; searches: Set<Checked> }> = Symbol('form')
let forms = 0

/**
 * What a form lacks, with one rule for each field, in the order in which they are told. Nothing is marked before
 * the first `check`; from then on a field loses its mark as soon as it is put right. Search fields need no rule to
 * refuse a text that was typed and not chosen.
 */
export function useFieldErrors<Field extends string = never>(rules = {} as Record<Field, Rule>) {
  const form = ++forms
  const isChecked = ref(false)
  const searches = new Set<Checked>()
  if (getCurrentInstance()) provide(FORM, { isChecked, searches })
  const idOf = (field: Field) => `form-${form}-${field}`

  /** Whether all is well. If not, the first fault is told and its field comes into sight. */
  function check({ tellMissing = BkNotification.Failure as (reason: string) => unknown } = {}) {
    const unchosen = [...searches].find(
      // The lists to choose from that a form opens are forms of their own.
      ({ fault, element }) => fault() && !element()?.closest('.popup:not(.modal-in)'),
    )
    const missing = (Object.keys(rules) as Field[]).find(field => rules[field]())
    isChecked.value = !!unchosen || !!missing
    if (unchosen) BkNotification.Failure(unchosen.fault() || '')
    else if (missing) tellMissing(rules[missing]() || '')
    else return true

    const element = () => (unchosen ? unchosen.element() : document.getElementById(idOf(missing!)))
    void nextTick(() => element()?.scrollIntoView({ block: 'nearest' }))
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

/** For a field that knows by itself what is wrong with it. Gives whether its form has been checked, if it has one. */
export function useFormAround(field: Checked) {
  const form = inject(FORM, undefined)
  form?.searches.add(field)
  onUnmounted(() => form?.searches.delete(field))
  return form && (() => form.isChecked.value)
}
