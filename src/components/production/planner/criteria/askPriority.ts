/*
 * Asks for a priority in a prompt, reads the typed text on the scale that `of` names, and either
 * gives back the rounded number or tells the user why it was refused. Each entry of the table
 * pairs its limits with its own way of reading, so the checks are shared by both scales.
 */
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { prompt } from '@/js/common/feedback/prompt'
import { t } from '@/js/i18n'
import {
  CRITERION_ITEM_MAX_PRIORITY,
  CRITERION_ITEM_MIN_PRIORITY,
  CRITERION_MAX_DECIMAL_DIGITS,
  CRITERION_MAX_PRIORITY,
  CRITERION_MIN_PRIORITY,
} from '@/js/productionPlanner/criteria'
import { roundTo } from '@/js/utils/number'

const SCALES = {
  entity: {
    min: CRITERION_ITEM_MIN_PRIORITY,
    max: CRITERION_ITEM_MAX_PRIORITY,
    inputmode: 'numeric',
    // Whatever follows the leading digits is dropped: "7.9" gives 7, and "abc" gives NaN.
    read: (typed: string) => parseInt(typed, 10),
  },
  criterion: {
    min: CRITERION_MIN_PRIORITY,
    max: CRITERION_MAX_PRIORITY,
    inputmode: 'decimal',
    // parseFloat stops at a comma, so "2,5" must become "2.5" first or it would be read as 2.
    read: (typed: string) => parseFloat(typed.replace(',', '.')),
  },
} as const

/** Undefined when the user cancels, or types what is no priority and is told so. */
export async function askPriority(of: keyof typeof SCALES, text = t('planner.priority.question')) {
  const { min, max, inputmode, read } = SCALES[of]
  const typed = await prompt({ title: t('planner.priority.promptTitle'), text, inputmode })
  if (typed === undefined) return
  const priority = read(typed)
  // NaN is neither below `min` nor above `max`, so without this test first it would reach the last
  // branch and be returned.
  if (Number.isNaN(priority)) BkNotification.Failure(t('planner.priority.notANumber'))
  else if (priority < min) BkNotification.Failure(t('planner.priority.tooLow', { min }))
  else if (priority > max) BkNotification.Failure(t('planner.priority.tooHigh', { max }))
  else return roundTo(priority, CRITERION_MAX_DECIMAL_DIGITS)
}
