/*
 * Turns a calendar bar into the captions and values of its panel. Start and end are common to all
 * bars, and the type decides what stands around them. Bars that carry an order line get a second
 * group with its progress.
 */
import { t } from '@/js/i18n'
import { formatNumber } from '@/js/utils/number'
import {
  firstDate,
  getCompletedPercentageForOrderLineEstimation,
  MINUTES_FORMAT,
  NO_VALUE,
} from '../plannerFormatters'
import type { CalendarBar } from './calendarBars'

type Line = [caption: string, value?: string | number]

/** The ERP's yield of the order line where there is one, else what its forecast tells. */
function progressOf({ orderLine, yieldEstimation: real }: CalendarBar): Line[] {
  if (!orderLine) return []
  // Only a missing percentage falls back to the forecast; a real 0 is kept.
  const completed =
    real?.PorcentajeRealCompletado ?? formatNumber(getCompletedPercentageForOrderLineEstimation(orderLine))
  // With a yield both counts are rounded, so 12.6 made of 40 expected reads as 13 and 40. Without
  // one, only the reserved boxes are known.
  const boxes = real
    ? t('planner.calendar.bar.boxesOf', {
        made: Math.round(real.CantidadEnvasesProducidos),
        expected: Math.round(real.CantidadEnvasesPrevistos),
      })
    : Math.round(orderLine.EnvasesReservadosLineaPedido)
  return [
    [t('planner.calendar.bar.completed'), `${completed}%`],
    [
      t('planner.calendar.bar.estimated'),
      real?.PorcentajeEstimadoCompletado ? `${real.PorcentajeEstimadoCompletado}%` : NO_VALUE,
    ],
    [t('planner.calendar.bar.boxes'), boxes],
  ]
}

/** What the panel of a tapped bar says, in groups of lines. */
export function barDetails(bar: CalendarBar): Line[][] {
  const period: Line[] = [
    [t('planner.calendar.bar.start'), firstDate(MINUTES_FORMAT, bar.startDate)],
    [t('planner.calendar.bar.end'), firstDate(MINUTES_FORMAT, bar.endDate)],
  ]
  if (bar.type === 'shift_schedule_stop') return [[[t('planner.calendar.noShift')], ...period]]
  if (bar.type === 'stop')
    return [
      [
        [t('planner.calendar.bar.stop'), t('planner.calendar.bar.number', { number: bar.stopOrder })],
        ...period,
      ],
    ]
  // Order and line bars both end here. A line bar has neither label nor order line, so its order
  // and workers lines have no value and its second group is empty.
  return [
    [
      [t('planner.calendar.bar.order'), bar.label],
      ...period,
      [t('planner.calendar.bar.workers'), bar.orderLine?.NroOperariosOptimos],
    ],
    progressOf(bar),
  ]
}
