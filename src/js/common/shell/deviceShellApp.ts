/*
 * Connects the app to the device once a page stack exists: the back button, the splash screen, the
 * keyboard and the status bar. The keyboard part keeps the body's height and the accessory bar in
 * step with the focused field.
 */
import { f7, f7ready } from 'framework7-vue'
import { keyboard } from '@/js/device/keyboard'
import { splashScreen } from '@/js/device/splashScreen'
import { statusBar } from '@/js/device/statusBar'
import { handleAndroidBackButton } from './goBack'
import type { PageStack } from '@/js/common/pageStack'

const SPLASH_MS = 2000
/** Fields whose pickers have no key of their own that closes them. */
const NEEDS_ACCESSORY_BAR = 'select, [type="datetime-local"], [type="time"], [type="date"], [type="datetime"]'

const handleSplashscreen = () => setTimeout(() => splashScreen.hide(), SPLASH_MS)

function handleKeyboard() {
  keyboard.showAccessoryBar(false)
  keyboard.takeOver({
    onShow: () => document.activeElement?.scrollIntoView({ block: 'center', behavior: 'instant' }),
    onHeight(pixels) {
      // A keyboard of 300 pixels gives "calc(100% - 300px)"; 0 removes the inline height again.
      document.body.style.height = pixels ? `calc(100% - ${pixels}px)` : ''
      document.documentElement.classList.toggle('device-with-keyboard', pixels > 0)
    },
    onHidden() {
      if (!document.activeElement?.closest('.messagebar')) keyboard.showAccessoryBar(true)
    },
  })

  function onTouch({ target }: TouchEvent) {
    const field = (target as Element).closest('input, textarea, select')
    if (field) keyboard.showAccessoryBar(field.matches(NEEDS_ACCESSORY_BAR))
  }
  // Capturing lets this run even if a handler further down stops the event.
  document.addEventListener('touchstart', onTouch, { capture: true, passive: true })
}

export const deviceShellApp = {
  init(stack: PageStack) {
    handleAndroidBackButton(stack)
    handleSplashscreen()
    handleKeyboard()
    // The f7 instance can be read only once Framework7 is ready.
    f7ready(() => statusBar.setOverlaysWebView(f7.device.ios))
  },
}
