import {
  computed,
  inject,
  onScopeDispose,
  provide,
  ref,
  useId,
  watch,
  type InjectionKey,
  type Ref,
} from 'vue'
import { useFieldErrors } from '@/composables/useFieldErrors'

/** Gives the text that says what is wrong, or nothing. */
export type Rule = () => string | false | undefined

const FORM: InjectionKey<{ rules: Map<string, Rule>; isChecked: Ref<boolean> }> = Symbol('form')

/** A form whose inputs bring their own rules: which complementary data there are, only the ERP says. */
export function useForm() {
  const rules = new Map<string, Rule>()
  const isChecked = ref(false)
  provide(FORM, { rules, isChecked })
  const searches = useFieldErrors()

  /** Marks every faulty input, and brings the first into sight. Gives whether there is none. */
  function mark() {
    const faulty = [...rules].find(([, rule]) => rule())?.[0]
    isChecked.value = true
    if (faulty) document.getElementById(faulty)?.scrollIntoView({ block: 'center' })
    return !faulty
  }

  return {
    mark,
    /** Whether no text was typed that chooses nothing. */
    checkSearches: () => searches.check(),
    check() {
      const isFilledIn = mark()
      return searches.check() && isFilledIn
    },
    /** `isMarked`: for inputs that have been checked before. */
    reset: (isMarked = false) => void (isChecked.value = isMarked),
  }
}

/** The props of an input's `FormField`. It is marked once the user has touched it, or the form is checked. */
export function useRule(rule: Rule) {
  const form = inject(FORM)!
  const id = useId()
  const isTouched = ref(false)
  form.rules.set(id, rule)
  onScopeDispose(() => form.rules.delete(id))
  watch(form.isChecked, () => (isTouched.value = false))

  return {
    isTouched,
    marks: computed(() => ({
      id,
      error: ((isTouched.value || form.isChecked.value) && rule()) || undefined,
    })),
  }
}
