/*
 * Checks typed text against optional limits and gives the message for the first fault, or nothing
 * if there is none.
 */
import { t } from '@/js/i18n'
import { formatNumber, parseQuantity, quantityHint, roundTo } from '@/js/utils/number'

interface Limits {
  min?: number
  max?: number
  decimals?: number
}

/** What is wrong with a typed number. */
export function numberError(text: string, { min = -Infinity, max = Infinity, decimals }: Limits = {}) {
  const value = parseQuantity(text, decimals === 0)
  if (value === null) return quantityHint(text) ?? t('contracts.form.notANumber')
  if (value < min) return t('contracts.form.atLeast', { limit: formatNumber(min, 8) })
  if (value > max) return t('contracts.form.atMost', { limit: formatNumber(max, 8) })
  // With 2 decimals, 1.234 rounds to 1.23 and is faulty, while 1.2 passes. Without `decimals` the
  // places are not checked.
  if (decimals === undefined || roundTo(value, decimals) === value) return
  return decimals ? t('contracts.form.tooManyDecimals', { decimals }) : t('contracts.form.notWhole')
}
