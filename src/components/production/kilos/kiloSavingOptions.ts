/*
 * Supplies the shared preloader and refusal alert for saving a record.
 */
import type { Respuesta } from '@tillora/common/respuesta'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { t } from '@/js/i18n'

/** The options of a call that creates a record. */
export const savingOptions = () => ({
  preloader: t('production.kilos.saving'),
  // Without a `Mensaje`, the filter drops it and no blank line is added.
  onRefused: ({ Mensaje }: Respuesta) =>
    BkNotification.Alert(
      [t('production.kilos.notSaved.text'), Mensaje].filter(Boolean).join('\n'),
      t('production.kilos.notSaved.title'),
    ),
})
