import Framework7Vue, { f7 } from 'framework7-vue'
import Input from 'framework7/components/input'
import Popover from 'framework7/components/popover'
import Popup from 'framework7/components/popup'
import Toggle from 'framework7/components/toggle'
import Framework7 from 'framework7/lite'
import type { Framework7Plugin } from 'framework7/types'

/** The controls of the sign-in view. */
export function installKit() {
  Framework7.use(Framework7Vue)
  for (const part of [Input, Popover, Popup, Toggle]) Framework7.use(part)
}

/** Any other control comes with the widget that has it, so that the start does not pay for it. */
export function useKitPart(...parts: Framework7Plugin[]) {
  for (const part of parts) void f7.loadModule(part)
}
