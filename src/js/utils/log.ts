import { IS_DEVELOPMENT } from '@/js/common/constants'
import { isAxiosError } from './isAxiosError'

/** The client's error holds the token, and its query may hold a password or a card number. */
export function redact(error: unknown) {
  if (!isAxiosError(error)) return error
  const operation = error.config?.url?.split('?')[0]
  return `${operation} (${error.response?.status ?? 'no reply'}): ${error.message}`
}

export function logError(error: unknown) {
  if (IS_DEVELOPMENT) console.error(redact(error))
}
