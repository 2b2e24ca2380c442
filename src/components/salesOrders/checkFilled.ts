import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { t } from '@/js/i18n'

/** Whether every field has a value. If not, one toast names all that lack it. Zero is a value. */
export function checkFilled(fields: [name: string, value: unknown][]) {
  const missing = fields.filter(([, value]) => value == null).map(([name]) => name)
  if (missing.length)
    BkNotification.Failure(t('commercialization.common.needToFillFields', { text: missing.join(', ') }))
  return !missing.length
}
