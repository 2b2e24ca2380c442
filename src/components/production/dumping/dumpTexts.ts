/*
 * Turns batches, container counts, origins and order lines into the short texts of the dumping
 * pages. `numberOf` is the base of them: batch titles, origin lists and order lines are all built
 * on the series and number that it joins.
 */
import type { DatoOrigen } from '@tillora/common/traceability/partida'
import type { LineaPedidoVenta } from '@tillora/common/traceability/pedido'
import { TextoLogitudMaxima } from '@/js/common/BkChainSupport'
import { t, withColon } from '@/js/i18n'
import { formatDate, isDateNull, isSameDay } from '@/js/utils/date'
import { formatNumber } from '@/js/utils/number'

/**
 * A missing part leaves its side of the slash empty: number 7 without a series gives "/7".
 */
export const numberOf = ({ Serie, Numero }: { Serie?: string | null; Numero?: number }) =>
  `${Serie ?? ''}/${Numero ?? ''}`

/**
 * The sign does not count, so -1 takes the singular as 1 does, while 0 takes the plural.
 */
export const envasesWord = (envases: number) =>
  t(Math.abs(envases) === 1 ? 'common.onePackage' : 'common.packages')

/** "12 envases" */
export const envasesText = (envases: number) =>
  `${formatNumber(envases)} ${envasesWord(envases).toLowerCase()}`

/** "Partida A/12" */
export const partidaTitle = (partida?: Parameters<typeof numberOf>[0] | null) =>
  `${t('common.batch')} ${numberOf(partida ?? {})}`

/** "A/12, /7". It ends at an entry without a batch. */
export function ObtenerCadenaNumerosPartidas(origenes: DatoOrigen[]) {
  // With A/12, /7, no batch, B/3 the gap is 2, and B/3 is left out too. Without a gap it is -1,
  // which `slice` would read as "all but the last"; hence the `undefined`.
  const gap = origenes.findIndex(({ Partida }) => !Partida)
  return origenes
    .slice(0, gap < 0 ? undefined : gap)
    .map(({ Partida }) => numberOf(Partida))
    .join(', ')
}

/** Empty without origins. */
export function origenesLine(origenes: DatoOrigen[] | null | undefined, maxLength = Infinity) {
  if (!origenes?.length) return ''
  // The limit is meant for the numbers alone: the label comes on top of it.
  const text = TextoLogitudMaxima(ObtenerCadenaNumerosPartidas(origenes), maxLength)
  return `${withColon(t('common.originBatch'))} ${text}`
}

const dayUnless = (today: Date, day?: string) =>
  day && !isDateNull(day) && !isSameDay(day, today) ? `\u00a0(${formatDate(day, 'D/M')})` : ''

/** "A/10-1, A/11-2 (29/12)": with the day of those that do not leave today. */
export const lineasPedidoText = (lineas: LineaPedidoVenta[] | null | undefined, today = new Date()) =>
  (lineas ?? [])
    .map(
      ({ PedidoVenta, Orden }) =>
        `${numberOf(PedidoVenta)}-${Orden}${dayUnless(today, PedidoVenta.FechaSalida)}`,
    )
    .join(', ')
