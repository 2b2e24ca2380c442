import { isDeviceShell } from '@/js/utils/platform'

type Services = typeof import('./capacitor')
type Methods = Record<string | symbol, (...args: unknown[]) => unknown>

let loading: Promise<Services> | undefined

/**
 * A service as the Android shell gives it; undefined in a browser, which never loads the plugins.
 * Calls wait for that code in their order, so every method of a service gives a promise or nothing.
 */
export function onDevice<Name extends keyof Services>(name: Name) {
  if (!isDeviceShell) return undefined
  const forward =
    (method: string | symbol) =>
    async (...args: unknown[]) => {
      const services = await (loading ??= import('./capacitor'))
      return (services[name] as unknown as Methods)[method]!(...args)
    }
  return new Proxy({}, { get: (_, method) => forward(method) }) as Services[Name]
}
