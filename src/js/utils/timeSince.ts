import { t } from '@/js/i18n'

const MINUTE = 60
const HOUR = 60 * MINUTE
const DAY = 24 * HOUR
const WEEK = 7 * DAY
const MONTH = 4 * WEEK
const YEAR = 12 * MONTH
const CENTURY = 100 * YEAR

/** From the longest down: its seconds, its word for several, and the texts for one ago and for one ahead. */
const UNITS: [seconds: number, word: string, ago?: string, ahead?: string][] = [
  [CENTURY, 'timeSince.centuries', 'timeSince.centuryAgo', 'timeSince.centuryAhead'],
  [YEAR, 'timeSince.years', 'timeSince.yearAgo', 'timeSince.yearAhead'],
  [MONTH, 'timeSince.months', 'timeSince.monthAgo', 'timeSince.monthAhead'],
  [WEEK, 'timeSince.weeks', 'timeSince.weekAgo', 'timeSince.weekAhead'],
  [DAY, 'timeSince.days', 'timeSince.dayAgo', 'timeSince.dayAhead'],
  [HOUR, 'timeSince.hours', 'timeSince.hourAgo', 'timeSince.hourAhead'],
  [MINUTE, 'timeSince.minutes', 'timeSince.minuteAgo', 'timeSince.minuteAhead'],
  [1, 'timeSince.seconds'],
]

/** How long ago the earliest of some dates was, in words. Empty when one of them is missing or unreadable. */
export function timeSince(dates: string[], now = Date.now()) {
  const earliest = Math.min(...dates.map(Date.parse))
  if (Number.isNaN(earliest)) return ''
  const seconds = Math.floor((now - earliest) / 1000)
  if (Math.abs(seconds) >= 20 * CENTURY) return dates.find(date => Date.parse(date) === earliest)!

  const unit = UNITS.find(([length]) => length <= Math.abs(seconds))
  if (!unit) return t('timeSince.now')
  const [length, word, ago, ahead] = unit
  const count = Math.floor(Math.abs(seconds) / length)
  const one = seconds > 0 ? ago : ahead
  if (count === 1 && one) return t(one)
  return t(seconds > 0 ? 'timeSince.ago' : 'timeSince.ahead', { count, unit: t(word) })
}
