import type { Respuesta } from '@tillora/common/respuesta'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { t } from '@/js/i18n'

const alertNotSaved = (reason?: string | null) =>
  BkNotification.Alert(
    [t('production.kilos.notSaved.text'), reason].filter(Boolean).join('\n'),
    t('production.kilos.notSaved.title'),
  )

/** The options of a call that creates a record. */
export const savingOptions = () => ({
  preloader: t('production.kilos.saving'),
  tellFailure: () => alertNotSaved(),
  onRefused: ({ Mensaje }: Respuesta) => alertNotSaved(Mensaje),
})
