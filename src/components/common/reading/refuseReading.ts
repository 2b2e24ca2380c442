import { t } from '@/js/i18n'
import { notifyReadingError } from '@/js/utils/notifyReadingError'

/** The operator looks at the pallet, not at the screen, and must learn that this reading does not count. */
export function refuseReading(codigo: string, advice?: string) {
  if (!codigo) return
  notifyReadingError(
    advice
      ? t('codeScanner.info.readingNotTakenHere', { codigo, advice })
      : t('codeScanner.info.readingNotTaken', { codigo }),
  )
}
