import { locale, t } from '@/js/i18n'

const PLAIN = /^[+-]?(\d+[.,]?\d*|[.,]\d+)$/
/** Whole part, its group separator, decimals. */
const GROUPED = /^([+-]?[1-9]\d{0,2}([.,\s])\d{3}(?:\2\d{3})*)(?:(?!\2)[.,](\d*))?$/

const decimalSign = () => formatNumber(1.5).charAt(1)

/** "1.020" in Spanish: a thousand and twenty as the app prints it, but keypads have only a point for decimals. */
const readsBothWays = (text: string) =>
  /^[+-]?[1-9]\d{0,2}[.,]\d{3}$/.test(text) && text.includes(formatNumber(1000).charAt(1))

/**
 * A typed quantity, with comma or point before its decimals, and thousands grouped or not.
 * Null for anything else ("", "12 kg"), and for what reads both ways: `quantityHint` says so.
 * Of a whole number the sign can only group the thousands.
 */
export function parseQuantity(typed: string | number | null | undefined, isWhole = false) {
  if (typeof typed === 'number') return Number.isFinite(typed) ? typed : null
  const text = (typed ?? '').trim()
  const isAmbiguous = readsBothWays(text)
  if (isAmbiguous && !isWhole) return null
  if (!isAmbiguous && PLAIN.test(text)) return Number(text.replace(',', '.'))
  const [, whole, , decimals = ''] = GROUPED.exec(text) ?? []
  return whole ? Number(`${whole.replace(/[.,\s]/g, '')}.${decimals}`) : null
}

/** What to type in place of a quantity that reads both ways. Undefined for any other text. */
export function quantityHint(text: string) {
  const typed = text.trim()
  if (!readsBothWays(typed)) return
  const [whole, decimal] = ['', decimalSign()].map(sign => typed.replace(/[.,]/, sign))
  return t('common.quantityReadsBothWays', { typed, whole, decimal })
}

/** Halves go up, by the decimals as they are written: in floating point 1.005 is a little less. */
export const roundTo = (value: number, decimals = 2) =>
  Math.round(Number((value * 10 ** decimals).toPrecision(15))) / 10 ** decimals

// Making a format costs far more than using it, and long lists use one in every row.
const formats = new Map<string, Intl.NumberFormat>()

/** In the current language, with at most `decimals` decimals. The empty text for no number. */
export function formatNumber(value: number | null | undefined, decimals = 2, minDecimals = 0) {
  if (value == null || Number.isNaN(value)) return ''
  const key = `${locale.value} ${decimals} ${minDecimals}`
  const format =
    formats.get(key) ??
    new Intl.NumberFormat(locale.value, {
      useGrouping: 'always', // Spanish would leave four digits ungrouped.
      maximumFractionDigits: decimals,
      minimumFractionDigits: minDecimals,
    })
  formats.set(key, format)
  return format.format(value)
}

/** For a field. No thousands separator: the number would read both ways. */
export const formatTypedNumber = (value: number, decimals: number, minDecimals = 0) =>
  value
    .toLocaleString('en', {
      useGrouping: false,
      minimumFractionDigits: minDecimals,
      maximumFractionDigits: decimals,
    })
    .replace('.', decimalSign())
