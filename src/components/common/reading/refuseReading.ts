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
export const otherKindAdvice = (kind: string, another?: string) =>
  another ? t('codeScanner.info.otherKinds', { kind, another }) : t('codeScanner.info.otherKind', { kind })

export const alertRefusedKind =
  (...kinds: Parameters<typeof otherKindAdvice>) =>
  (refusal: Parameters<typeof reasonOf>[0]) =>
    alertRefusal({ Mensaje: `${reasonOf(refusal)}\n\n${otherKindAdvice(...kinds)}` })
