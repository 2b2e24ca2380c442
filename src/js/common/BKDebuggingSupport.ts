import { logError, redact } from '@/js/utils/log'
import { IS_DEVELOPMENT } from './constants'

function traceLine(source: unknown, methodName: string) {
  const { $options, name } = Object(source) as { $options?: { name?: string }; name?: string }
  const method = methodName.replace('bound ', '')
  if ($options?.name) return `${$options.name}-->${method}`
  return name ? `${name}-->${methodName}` : method
}

/** Traces a component's method, or a single value, in a development build. */
export function Log(source: unknown, methodName?: string) {
  if (IS_DEVELOPMENT) console.log(methodName ? traceLine(source, methodName) : redact(source))
}

export const LogDetails = Log

export const LogError = (source: unknown, methodName?: string, error?: unknown) =>
  logError(methodName ? `${traceLine(source, methodName)}-->${redact(error)}` : source)
