import { logError, redact } from '@/js/utils/log'
import { IS_DEVELOPMENT } from './constants'

interface Source {
  name?: string
  /** A `<script setup>` component has its file's name there. */
  $options?: { name?: string; __name?: string }
}

function traceLine(source: unknown, methodName: string) {
  const { $options, name } = Object(source) as Source
  const component = $options?.name ?? $options?.__name
  const method = methodName.replace('bound ', '')
  if (component) return `${component}-->${method}`
  return name ? `${name}-->${methodName}` : method
}

/**
 * Traces a component's method, or a single value, in a development build. The page stack, the ERP client and
 * the handler of uncaught errors call it, so that screens need not.
 */
export function Log(source: unknown, methodName?: string) {
  if (IS_DEVELOPMENT) console.log(methodName ? traceLine(source, methodName) : redact(source))
}

export const LogDetails = Log

export const LogError = (source: unknown, methodName?: string, error?: unknown) =>
  logError(methodName ? `${traceLine(source, methodName)}-->${redact(error)}` : source)
