import type { App } from 'vue'
import { Log } from '@/js/common/BKDebuggingSupport'
import { redact } from './log'

/** In every build. Left to the browser, an error of the client would be printed with its token. */
export function logUncaughtErrors(app: App) {
  const log = (error: unknown) => console.error(redact(error))
  app.config.errorHandler = (error, component, place) => {
    Log(component, place)
    log(error)
  }
  addEventListener('unhandledrejection', event => {
    event.preventDefault()
    log(event.reason)
  })
}
