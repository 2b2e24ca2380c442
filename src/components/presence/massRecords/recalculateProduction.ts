import type { ErpCall } from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { watchSession } from '@/js/common/session'
import { t } from '@/js/i18n'
import { callRecalculateCurrentAndPreviousDays } from '@/js/services/production/lines'
import { nowText } from '../clocking/marcaje'

const ALL_LINES = 0
const FAILURE_MS = 4000

/** One at a time: six would take all of the browser's connections, and then no card is found until one has ended. */
let isRecalculating = false
/** For who was clocked meanwhile: whether their user is still signed in. */
let isRecalculationDue: (() => boolean) | undefined

/** The clockings are made already, and for all lines this may take minutes. */
export function recalculateProduction(erp: ErpCall) {
  isRecalculationDue = watchSession()
  if (isRecalculating) return
  const tell = (text: string) => () => BkNotification.Failure(text, FAILURE_MS)
  function call() {
    isRecalculating = true
    isRecalculationDue = undefined
    return callRecalculateCurrentAndPreviousDays(ALL_LINES, nowText()).finally(() => {
      isRecalculating = false
      if (isRecalculationDue?.()) recalculateProduction(erp)
    })
  }
  void erp.print(call, {
    what: '', // After a restart nobody could check whether it was done.
    preloader: t('presence.line.recalculating'),
    isPlain: true,
    tellsByName: true,
    onRefused: tell(t('presence.mass.notRecalculated')),
    tellFailure: tell(t('presence.mass.recalculationUnknown')),
  })
}
