/*
 * Turns plannings and estimations into the texts and figures that the planner shows. The getters
 * follow optional links down to the order line and its sale, and a gap there gives an empty text
 * or a dash instead of an error. Dates of the order line take precedence over those of the whole
 * sale.
 */
import type { EstimacionTrabajoLineaPedido } from '@tillora/common/production/estimacion'
import type { Documento, Planification } from '@tillora/common/production/planificador'
import { locale } from '@/js/i18n'
import { formatDate, isDateNull } from '@/js/utils/date'
import { formatNumber } from '@/js/utils/number'

export const NO_VALUE = '—'
export const MINUTES_FORMAT = 'DD/MM/YYYY HH:mm'
export const SECONDS_FORMAT = 'DD/MM/YYYY HH:mm:ss'

type Maybe = Planification | null | undefined

export const documentNumber = ({ Serie, Numero }: Documento) => `${Serie ?? ''}/${Numero ?? ''}`

/**
 * Series A, number 1523 and order 2 give "A/1523-2". The type check keeps an order of 0, which a
 * plain truth test would drop.
 */
export function getPlanificationTitle(planification: Maybe) {
  const { PedidoVenta, Orden } = planification?.LineaPedidoVenta ?? {}
  if (!PedidoVenta) return ''
  return documentNumber(PedidoVenta) + (typeof Orden === 'number' ? `-${Orden}` : '')
}

export const getPlanificationClient = (planification: Maybe) =>
  planification?.LineaPedidoVenta?.PedidoVenta?.Cliente?.Nombre ?? ''

export const getPlanificationTitleWithClient = (planification: Maybe) =>
  `${getPlanificationTitle(planification)} ${getPlanificationClient(planification)}`

/** The first of the dates that is set. */
export function firstDate(format: string, ...dates: (string | null | undefined)[]) {
  // isDateNull also covers the ERP's empty date in year 1, so such a date does not hide a real one
  // behind it.
  const date = dates.find(date => !isDateNull(date))
  return date ? formatDate(date, format) : NO_VALUE
}

export const getPlanificationDepartureDate = (
  { LineaPedidoVenta: line }: Planification,
  format = MINUTES_FORMAT,
) => firstDate(format, line?.FechaSalida, line?.PedidoVenta?.FechaSalida)

export const getPlanificationArrivalDate = ({ LineaPedidoVenta: line }: Planification) =>
  firstDate('DD/MM/YYYY', line?.FechaPrevistaEntrega, line?.PedidoVenta?.FechaEntrega)

const unitOf = ({ Producto }: Planification) => Producto?.UnidadMedidaVentas?.Codigo ?? ''

/**
 * A missing quantity reads as 0 here. Where it must differ from a real 0, as in formatWeight, the
 * caller checks first.
 */
export const formatQuantity = (quantity: number | null | undefined) => formatNumber(quantity ?? 0, 3)

export const formatWeight = (planification: Planification, weight: number | null | undefined) =>
  typeof weight === 'number' ? `${formatQuantity(weight)} ${unitOf(planification)}` : NO_VALUE

// Making a format costs far more than using it, and every card uses this one.
const compactFormats: Record<string, Intl.NumberFormat> = {}

export function getPlanificationCompactNetWeight(planification: Planification) {
  // Undefined, not a dash, when there is no weight; 0 is a weight and is formatted.
  if (typeof planification.PesoNeto !== 'number') return
  // One format is kept for each locale, so a change of language picks or makes its own and the old
  // one is not reused.
  const compact = (compactFormats[locale.value] ??= new Intl.NumberFormat(locale.value, {
    notation: 'compact',
    maximumFractionDigits: 1,
  }))
  return `${compact.format(planification.PesoNeto)} ${unitOf(planification)}`
}

export function getCompletedPercentageForOrderLineEstimation(estimation: EstimacionTrabajoLineaPedido) {
  const { EnvasesReservadosLineaPedido: reserved, EnvasesRestantesLineaPedido: remaining } = estimation
  // 3 reserved and 9 remaining give 25. With both at 0 the division is NaN, which becomes 0. A
  // negative remainder can exceed the range: 12 reserved and -2 remaining give 120, capped at 100.
  return Math.min(Math.max((reserved * 100) / (remaining + reserved) || 0, 0), 100)
}

/** Hours are not capped: 26 hours and 40 minutes are "26:40". */
export const clockText = (...parts: number[]) => parts.map(part => `${part}`.padStart(2, '0')).join(':')
