import { locale } from '@/js/i18n'

/** A typed quantity, with comma or point before its decimals. Null for anything else: "", "12 kg", "1.234,5". */
export function parseQuantity(typed: string | number | null | undefined) {
  if (typeof typed === 'number') return Number.isFinite(typed) ? typed : null
  const text = (typed ?? '').trim().replace(',', '.')
  return /^[+-]?(\d+\.?\d*|\.\d+)$/.test(text) ? Number(text) : null
}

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

/** For a field. No thousands separator: it would be read back as the decimal sign. */
export const formatTypedNumber = (value: number, decimals: number, minDecimals = 0) =>
  value
    .toLocaleString('en', {
      useGrouping: false,
      minimumFractionDigits: minDecimals,
      maximumFractionDigits: decimals,
    })
    .replace('.', formatNumber(1.5).charAt(1))
