import { useParamRef } from '@tillora/params'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { sound, Sounds } from '@/js/device/sound'
import { vibration } from '@/js/device/vibration'

/** For a refused code: whoever reads boxes is not looking at the screen. */
export function notifyReadingError(text?: string | null) {
  BkNotification.Failure(text, 3000)
  if (!useParamRef('AlertaSonoraVibracionLecturaCodigoBarras').value) return
  vibration.vibrate(200)
  sound.play(Sounds.ErrorLectura)
}
