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

  return {
    /** Whether all is well. If not, every faulty input is marked and the first comes into sight. */
    check() {
      const faulty = [...rules].find(([, rule]) => rule())?.[0]
      isChecked.value = true
      if (faulty) document.getElementById(faulty)?.scrollIntoView({ block: 'center' })
      return searches.check() && !faulty
    },
    reset: () => void (isChecked.value = false),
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
