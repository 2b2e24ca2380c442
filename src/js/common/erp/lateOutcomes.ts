import dayjs from 'dayjs'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { shownDialog } from '@/js/common/feedback/dialogs'
import { t } from '@/js/i18n'
import { takeUntold, type Ending, type Told } from './taps'

const LATE_MS = 6000

/** The user can go on, and the ERP still works on it. */
export const tellRunsOn = (what?: string) =>
  BkNotification.Toast(what ? t('common.unconfirmed.runsOn', { what }) : t('common.stillWaiting'), LATE_MS)

export const tellNotSent = (what?: string) =>
  BkNotification.Failure(t('common.unconfirmed.notSent', { what }), LATE_MS)

/** The ERP has one that reads the same. What the operator has changed since must be entered again. */
export const tellNotSentAgain = (what?: string) =>
  BkNotification.Failure(t('common.unconfirmed.notSentAgain', { what }), LATE_MS)

function describeEnding([what, ending]: [string, Ending]) {
  if (ending === 'done') return t('common.unconfirmed.lateSuccess', { what })
  if (ending === 'unanswered') return t('common.unconfirmed.unanswered', { what })
  if (ending === 'unsent') return t('common.unconfirmed.notSent', { what })
  return t('common.unconfirmed.refused', { what, reason: ending.reason })
}

export function sentBy({ at, user = '' }: Pick<Told, 'at' | 'user'>) {
  const time = dayjs(at).format(dayjs(at).isSame(dayjs(), 'day') ? 'HH:mm' : 'HH:mm (DD/MM/YYYY)')
  return t('common.unconfirmed.sentBy', { time, user })
}

/** Work whose end nobody has waited for. */
export function tellUnseen({ what, endings }: Told, isDone = false, heading?: string) {
  const parts = Object.entries(Object.keys(endings).length ? endings : { [what]: 'unsent' as const })
  if (isDone) return BkNotification.Toast(parts.map(describeEnding).join('\n'), LATE_MS)
  const isNamed = parts.length === 1 && parts[0]![0] === what
  const lines = [heading, !isNamed && what, ...parts.map(describeEnding)].filter(Boolean)
  BkNotification.Alert(lines.join('\n\n'), t('common.unconfirmed.unfinished'))
}

/** After the sign-in: what a restart or a sign-out has left without an outcome. */
export function tellUnseenWork() {
  for (const work of takeUntold()) tellUnseen(work, false, sentBy(work))
}

/** `what` was sent again, and then the first one was recorded after all. */
export const tellArrivedTwice = (what: string, isSure: boolean) =>
  BkNotification.Alert(
    t(isSure ? 'common.unconfirmed.twice' : 'common.unconfirmed.maybeTwice', { what }),
    t('common.warning'),
  )

/** It was recorded after something that was sent later, and may have changed that back. */
export const tellOvertaken = (what?: string) =>
  BkNotification.Alert(t('common.unconfirmed.overtaken', { what }), t('common.warning'))

export const stillWaitingText = (what?: string) =>
  what ? t('common.unconfirmed.waiting', { what }) : t('common.stillWaiting')

/** An open dialog comes first. */
export const tellStillWaiting = (what?: string) =>
  void (shownDialog.value || BkNotification.Toast(stillWaitingText(what)))
