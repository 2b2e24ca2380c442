/*
 * Converts the forecast, stops and yields of a production line into bars for the chart. `lineBars`
 * makes one row for the whole line, `pointBars` one for a single point with the order's details on
 * the bars. Both pass their order lines through `intervalBars`, take the look from `lookOf` and
 * append the stops last. A row without order lines stays empty, even if the line has stops.
 */
import { TipoLineaProduccionPedidoSituacion } from '@tillora/common/enumsProduccion'
import type { EstimacionTrabajo, EstimacionTrabajoLineaPedido } from '@tillora/common/production/estimacion'
import type { LineaProduccionPeriodoInactividad } from '@tillora/common/production/parada'
import type { EstimacionRendimientoParteProduccion } from '@tillora/common/traceability/planificacion'
import dayjs from 'dayjs'
import { formatDate, isDateNull, type DateValue } from '@/js/utils/date'
import { documentNumber } from '../plannerFormatters'

/** The only one that the chart reads. */
export const CHART_DATE_FORMAT = 'YYYY-MM-DD HH:mm'
/**
 * The first count of days that is shown by day: 2 is still by hour, 3 is not.
 */
export const DIFFERENCE_IN_DAYS_TO_USE_DAY_AXIS = 3
export const DIFFERENCE_IN_DAYS_TO_USE_MONTH_AXIS = 60
const DAY_MS = 86_400_000

const { Previsto, Retrasado, Critico } = TipoLineaProduccionPedidoSituacion

export const BAR_LOOKS = {
  planned: { text: 'planner.calendar.planned', background: 'var(--done)', color: '#fff' },
  delayed: { text: 'planner.calendar.delayed', background: 'var(--now)', color: 'var(--ink)' },
  critical: { text: 'planner.calendar.critical', background: 'var(--stop)', color: '#fff' },
  stop: { text: 'planner.calendar.stop', background: '#3c4043', color: '#fff' },
  noShift: { text: 'planner.calendar.noShift', background: '#d5d8d6', color: 'var(--ink)' },
  /** The yields are not known. */
  unknown: { text: 'planner.calendar.unknown', background: '#3b6e99', color: '#fff' },
}
type Look = keyof typeof BAR_LOOKS

/**
 * The highest number wins in `lookOf`, so the situations must rise with their severity. One
 * without an entry here ends as 'unknown'.
 */
const LOOK_BY_SITUATION: Record<number, Look> = {
  [Previsto]: 'planned',
  [Retrasado]: 'delayed',
  [Critico]: 'critical',
}

/** Undefined: not fetched, or the fetch failed. */
export type Yields = EstimacionRendimientoParteProduccion[] | undefined

export interface CalendarBar {
  /**
   * Unique within a row only: a stop has the same id in the row of each point of its line.
   */
  id: string
  type: 'order' | 'line' | 'stop' | 'shift_schedule_stop'
  startDate: string
  endDate: string
  look: Look
  /**
   * Set by `pointBars` on producing bars, as are the next two fields. Line bars and stops go
   * without.
   */
  label?: string
  orderLine?: EstimacionTrabajoLineaPedido
  yieldEstimation?: EstimacionRendimientoParteProduccion
  /** From 1. */
  stopOrder?: number
}

export interface CalendarRow {
  Id: number
  label: string
  bars: CalendarBar[]
}

export const formatChartDate = (date: DateValue | null | undefined) => formatDate(date, CHART_DATE_FORMAT)

export function chartPrecision(start: string, end: string) {
  // With the start first the difference is negative, and rounding down makes a started day a whole
  // one: 49 hours give -2.04, then -3, and so 3 days. An empty date gives NaN, which `|| 0` turns
  // into 0 and thus 'hour'.
  const days = Math.abs(Math.floor(dayjs(start).diff(end) / DAY_MS)) || 0
  if (days < DIFFERENCE_IN_DAYS_TO_USE_DAY_AXIS) return 'hour'
  return days < DIFFERENCE_IN_DAYS_TO_USE_MONTH_AXIS ? 'day' : 'month'
}

/**
 * A missing situation is -1, below the known ones, so any known situation beside it decides. Alone
 * it gives 'unknown'.
 */
const situationOf = (estimation: EstimacionRendimientoParteProduccion) =>
  estimation.LineaProduccionPedidoSituacion?.TipoLineaProduccionPedidoSituacion ?? -1

/** The worst situation decides. What the ERP has no yield for has not begun, and is as planned. */
function lookOf(yields: Yields) {
  if (!yields) return 'unknown'
  // The empty list needs its own branch: `Math.max` of nothing is -Infinity, which has no look and
  // would end as 'unknown'.
  return yields.length ? (LOOK_BY_SITUATION[Math.max(...yields.map(situationOf))] ?? 'unknown') : 'planned'
}

/**
 * `producing` is used for productive intervals alone. The others become 'shift_schedule_stop' bars
 * and carry no order data, and an order line without intervals adds no bar.
 */
function intervalBars(
  orderLine: EstimacionTrabajoLineaPedido,
  producing: Omit<CalendarBar, 'id' | 'startDate' | 'endDate'>,
) {
  return (orderLine.IntervalosAfectados ?? []).map((interval): CalendarBar => {
    const bar = interval.Productivo ? producing : ({ type: 'shift_schedule_stop', look: 'noShift' } as const)
    return {
      ...bar,
      id: `${bar.type}-${orderLine.Id}-${interval.Id}`,
      startDate: formatChartDate(interval.FechaInicio),
      endDate: formatChartDate(interval.FechaFin),
    }
  })
}

/** An open stop reaches the end of the window. */
const stopBars = (stops: LineaProduccionPeriodoInactividad[], windowEnd: string) =>
  stops.map(({ Id, FechaInicio, FechaFin }, index): CalendarBar => ({
    id: `stop-${Id}`,
    type: 'stop',
    look: 'stop',
    startDate: formatChartDate(FechaInicio),
    endDate: isDateNull(FechaFin) ? windowEnd : formatChartDate(FechaFin),
    stopOrder: index + 1,
  }))

/** What the ERP knows of one line. */
export interface LineWork {
  estimation?: EstimacionTrabajo
  stops: LineaProduccionPeriodoInactividad[]
  yields: Yields
}

export function lineBars({ estimation, stops, yields }: LineWork, windowEnd: string) {
  const orderLines = estimation?.EstimacionTrabajoLineaPedido
  if (!orderLines) return []
  // One look for the whole row: with one order delayed and another critical, the bars of both are
  // critical.
  const producing = { type: 'line', look: lookOf(yields) } as const
  return [
    ...orderLines.flatMap(orderLine => intervalBars(orderLine, producing)),
    ...stopBars(stops, windowEnd),
  ]
}

function orderLabel({ LineaPedidoVenta, Orden }: EstimacionTrabajoLineaPedido) {
  const order = LineaPedidoVenta?.PedidoVenta
  return order ? `${documentNumber(order)}-${Orden ?? ''}` : ''
}

export function pointBars({ estimation, stops, yields }: LineWork, pointId: number, windowEnd: string) {
  const orderLines = estimation?.EstimacionTrabajoLineaPedido?.filter(
    one => one.PuntoPaletizado?.Id === pointId,
  )
  if (!orderLines?.length) return []
  const orderBars = orderLines.flatMap(orderLine => {
    // Undefined stays undefined and gives 'unknown', whereas known yields without this order line
    // give an empty list and 'planned'. Keeping one match makes the look and `yieldEstimation`
    // come from the same yield.
    const own = yields?.filter(({ LineaPedidoVenta }) => LineaPedidoVenta?.Id === orderLine.Id).slice(0, 1)
    const label = orderLabel(orderLine)
    return intervalBars(orderLine, {
      type: 'order',
      look: lookOf(own),
      label,
      orderLine,
      yieldEstimation: own?.[0],
    })
  })
  // Stops belong to the line, not to a point, so they are repeated in the row of each point that
  // has order lines.
  return [...orderBars, ...stopBars(stops, windowEnd)]
}
