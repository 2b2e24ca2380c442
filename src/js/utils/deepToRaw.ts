import { toRaw, unref } from 'vue'

function copy(source: unknown): unknown {
  const value = toRaw(unref(source))
  if (Array.isArray(value)) return value.map(copy)
  if (value instanceof Date) return new Date(value)
  if (!value || Object.getPrototypeOf(value) !== Object.prototype) return value
  return Object.fromEntries(Object.entries(value).map(([key, member]) => [key, copy(member)]))
}

/** A deep copy without any reactive wrapper. Instances of classes other than `Date` are shared. */
export const deepToRaw = <T>(sourceObj: T) => copy(sourceObj) as T
