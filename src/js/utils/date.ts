import { FECHA_VACIA } from '@tillora/common/entidad'
import dayjs from 'dayjs'

/** A text without a zone, as the ERP writes its dates, is local time. */
export type DateValue = Date | string

/** What the ERP sends in place of no date. */
export const MISSING_DATES = [FECHA_VACIA, '0001-01-01T00:00:00']

/** `new Date` would take a bare day, "2024-03-05", for UTC. */
export const toDate = (date: DateValue) => dayjs(date).toDate()

/** The empty text for what is no date. */
export function formatDate(date: DateValue | null | undefined, format: string) {
  const parsed = dayjs(date ?? null)
  return parsed.isValid() ? parsed.format(format) : ''
}

export function isDateNull(date: unknown) {
  if (typeof date === 'string') return MISSING_DATES.includes(date) || !dayjs(date).isValid()
  return !(date instanceof Date && dayjs(date).isValid())
}

/** A text with each DD/MM/YYYY in it turned round. */
export const withIsoDays = (text: string) =>
  text.replace(
    /\b(\d{1,2})\/(\d{1,2})\/(\d{4})\b/g,
    (_, day, month, year) => `${year}-${month.padStart(2, '0')}-${day.padStart(2, '0')}`,
  )

/** Local time without a zone letter. */
export const formatDateToISO = (date: DateValue) => formatDate(date, 'YYYY-MM-DDTHH:mm:ss.SSS')

/** The local day alone, as the ERP takes it. */
export const formatDayToISO = (date: DateValue | null | undefined) => formatDate(date, 'YYYY-MM-DD')

export const isSameDay = (a: DateValue, b: DateValue) => dayjs(a).isSame(b, 'day')
