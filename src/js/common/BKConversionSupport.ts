/*
 * Helpers that shorten texts, shift dates and turn dates or durations into display text. Most date
 * formats go through `formatDate`, while missing dates are recognised by comparison with
 * `MISSING_DATES`.
 */
import dayjs from 'dayjs'
import { formatDate, MISSING_DATES, type DateValue } from '@/js/utils/date'

export const BkStringSupport = {
  /** Also cuts a text that is exactly as long as the limit. */
  TextMaximumLength: (txt: string, maxNumberCharacter: number) =>
    txt.length < maxNumberCharacter ? txt : `${txt.slice(0, Math.max(maxNumberCharacter - 3, 0))}...`,
}

export const BkDateTimeSupport = {
  FormatDateTime: formatDate,
  // Fractions are cut, not rounded: 59.9 gives 59m, and 125 gives 2h 5m.
  GetHoursAndMinutes: (minutes: number) =>
    minutes < 60 ? `${Math.trunc(minutes)}m` : `${Math.trunc(minutes / 60)}h ${Math.trunc(minutes % 60)}m`,
  AddHoursAndMinutes: (dateTime: DateValue, hours: number, minutes: number) =>
    dayjs(dateTime).add(hours, 'hour').add(minutes, 'minute').toDate(),
  AddSeconds: (dateTime: DateValue, seconds: number) => dayjs(dateTime).add(seconds, 'second').toDate(),
  // Compares with the first missing date only, whereas `EsFechaNula` accepts each of them.
  IsNull: (dateTime: unknown) => dateTime === MISSING_DATES[0],
}

const dayMonthYear = (fecha: DateValue) => formatDate(fecha, 'D/M/YYYY')

const soporteFechaYHora = {
  obtenerHorasYMinutos: (fechaYHora: DateValue) => formatDate(fechaYHora, 'H:mm'),
  ObtenerDiaMesAno: dayMonthYear,
  // Works on the text alone, so a leading zero stays: 08:30:15 gives 08:30.
  ObtenerHorasYMinutosDeCadenaHora: (hhmmss: string) => hhmmss.split(':', 2).join(':'),
  obtenerDDMMAA: dayMonthYear,
  // Nothing is padded: five past nine and three seconds gives 9:5:3.
  obtenerHHMMSS: (fecha: DateValue) => formatDate(fecha, 'H:m:s'),
  ObtenerFechaYHoraActual: () => formatDate(new Date(), 'D/M/YYYY H:m:s'),
  EsFechaNula: (fecha: unknown) => MISSING_DATES.some(missing => missing === fecha),
}

export default soporteFechaYHora
