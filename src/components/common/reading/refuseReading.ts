import { alertRefusal, reasonOf } from '@/js/common/erp/failures'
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

/** For a field with a switch: the code may be right, and only be looked up as the wrong kind. */
export const alertRefusedKind =
  (kind: string, another?: string) => (refusal: Parameters<typeof reasonOf>[0]) => {
    const advice = another
      ? t('codeScanner.info.otherKinds', { kind, another })
      : t('codeScanner.info.otherKind', { kind })
    alertRefusal({ Mensaje: `${reasonOf(refusal)}\n\n${advice}` })
  }
