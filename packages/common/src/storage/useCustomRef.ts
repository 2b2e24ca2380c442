import { customRef } from 'vue'

/** Unlike `ref`, it notices every assignment, also of the same value, and no change made in place. */
export const useCustomRef = <T>(value: T, callback?: () => void) =>
  customRef<T>((track, trigger) => ({
    get() {
      track()
      return value
    },
    set(newValue) {
      value = newValue
      trigger()
      callback?.()
    },
  }))
