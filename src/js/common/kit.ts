import Framework7Vue, { f7 } from 'framework7-vue'
import Input from 'framework7/components/input'
import Framework7 from 'framework7/lite'
import type { Framework7Plugin } from 'framework7/types'

/** The controls of the sign-in view. */
export function installKit() {
  Framework7.use(Framework7Vue)
  Framework7.use(Input)
}

/** Any other control comes with the widget that has it, so that the start does not pay for it. */
export function useKitPart(...parts: Framework7Plugin[]) {
  for (const part of parts) void f7.loadModule(part)
}
