import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { t } from '@/js/i18n'
import { parseQuantity, quantityHint } from '@/js/utils/number'

/** A short code, or one of a slow scanner, looks like a typed number. */
const HOTTEST = 100

/**
 * Null for none; undefined, and told, for what is no temperature. It is typed as text: a number input may drop the
 * comma, and make 45 of 4,5.
 */
export function readTemperatura(typed: string) {
  if (!typed.trim()) return null
  const temperatura = parseQuantity(typed)
  if (temperatura !== null && Math.abs(temperatura) <= HOTTEST) return temperatura
  BkNotification.Failure(quantityHint(typed) ?? t('commercialization.info.temperatureInDegrees'))
}

/** Of a whole load, where it may also be a range or have a unit: "2/4 ºC". Then it stays text. */
export function readTemperaturaDeCarga(typed: string) {
  const text = typed.trim()
  const isNumber = parseQuantity(text) !== null || quantityHint(text)
  const holdsCode = text.match(/\d+/g)?.some(digits => Number(digits) > HOTTEST)
  return !text || isNumber || holdsCode ? readTemperatura(typed) : text
}
