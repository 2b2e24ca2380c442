import { shallowReactive } from 'vue'
import { isRecord } from '../objects'

/** Keys whose stored text could not be read in this run. */
export const unreadableKeys = shallowReactive(new Set<string>())

/** Keys whose latest write failed: what they hold in memory will not survive a restart. */
export const unsavedKeys = shallowReactive(new Set<string>())

/** Web storage that never throws, be it full or barred. */
export const webStorage = {
  getItem(key: string) {
    try {
      return localStorage.getItem(key)
    } catch {
      unreadableKeys.add(key)
      return null
    }
  },

  setItem(key: string, text: string) {
    try {
      localStorage.setItem(key, text)
      unsavedKeys.delete(key)
    } catch {
      unsavedKeys.add(key)
    }
  },

  removeItem(key: string) {
    try {
      localStorage.removeItem(key)
    } catch {
      unsavedKeys.add(key)
    }
  },
}

/** Undefined when there is none, or when the text is no JSON record. */
export function readRecord(key: string) {
  try {
    const stored: unknown = JSON.parse(webStorage.getItem(key) || 'null')
    if (isRecord(stored)) return stored
    if (stored !== null) unreadableKeys.add(key)
  } catch {
    unreadableKeys.add(key)
  }
}
