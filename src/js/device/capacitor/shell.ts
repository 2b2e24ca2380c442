import { App } from '@capacitor/app'
import { Haptics } from '@capacitor/haptics'
import { Keyboard as KeyboardPlugin } from '@capacitor/keyboard'
import { ScreenOrientation } from '@capacitor/screen-orientation'
import { SplashScreen as SplashScreenPlugin } from '@capacitor/splash-screen'
import { StatusBar as StatusBarPlugin } from '@capacitor/status-bar'
import { logError } from '@/js/utils/log'
import type { BackButton } from '../backButton'
import type { Keyboard } from '../keyboard'
import type { Orientation } from '../orientation'
import type { SplashScreen } from '../splashScreen'
import type { StatusBar } from '../statusBar'
import type { Vibration } from '../vibration'

/** While it has a listener, the plugin itself sends "backbutton" to the document. */
export const backButton: BackButton = {
  connect: () => void App.addListener('backButton', () => {}).catch(logError),
}

export const keyboard: Keyboard = {
  // No height is reported: before version 11, Android tells of its keyboard only to a view that it shrinks itself.
  takeOver({ onShow, onHidden }) {
    KeyboardPlugin.addListener('keyboardWillShow', onShow).catch(logError)
    KeyboardPlugin.addListener('keyboardDidShow', onShow).catch(logError)
    KeyboardPlugin.addListener('keyboardDidHide', onHidden).catch(logError)
  },
  showAccessoryBar() {}, // Android has none.
}

export const orientation: Orientation = {
  lock: to => void ScreenOrientation.lock({ orientation: to }).catch(logError),
  unlock: () => void ScreenOrientation.unlock().catch(logError),
}

export const splashScreen: SplashScreen = { hide: () => void SplashScreenPlugin.hide().catch(logError) }

export const statusBar: StatusBar = {
  setOverlaysWebView: overlay => void StatusBarPlugin.setOverlaysWebView({ overlay }).catch(logError),
}

export const vibration: Vibration = {
  vibrate: duration => void Haptics.vibrate({ duration }).catch(logError),
}
