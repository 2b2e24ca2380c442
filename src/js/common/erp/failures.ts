import type { Respuesta } from '@tillora/common/respuesta'
import dayjs from 'dayjs'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { shownDialog } from '@/js/common/feedback/dialogs'
import { t } from '@/js/i18n'
import { isAxiosError } from '@/js/utils/isAxiosError'
import { takeUnseen, type Ending, type Unseen } from './openWrites'

type Refusal = Pick<Respuesta, 'Mensaje'>

export const reasonOf = ({ Mensaje }: Refusal) => Mensaje || t('common.refusedByServer')

/** The user waits no longer, or the app in the user's place. The ERP may still do the work. */
export class GivenUp extends Error {}

const statusOf = (error: unknown) => (isAxiosError(error) ? (error.response?.status ?? 0) : 0)

/** An error reply of the ERP may say why. */
export const mensajeOf = (error: unknown) =>
  isAxiosError(error) ? (error.response?.data as Partial<Refusal> | null | undefined)?.Mensaje : undefined

/** The token was refused, and so the request was not looked at. */
export const wasNotDone = (error: unknown) => statusOf(error) === 401

/** The ERP may also refuse by a status. After a server error, though, half of the work may be done. */
export function refusalOf(error: unknown) {
  const [status, Mensaje] = [statusOf(error), mensajeOf(error)]
  if (status >= 400 && status < 500 && !wasNotDone(error) && Mensaje) return { Valor: false, Mensaje }
}

/** For the `catch` of a call, whose reply it then is. */
export function refusalOrThrow<Reply>(error: unknown) {
  const refusal = refusalOf(error)
  if (!refusal) throw error
  return refusal as Reply
}

export const failureText = (error: unknown) => mensajeOf(error) || t('common.checkYourConnection')

export const alertRefusal = (refusal: Refusal) => BkNotification.Alert(reasonOf(refusal), t('common.error'))
export const toastRefusal = (refusal: Refusal) => BkNotification.Failure(reasonOf(refusal))

export const toastConnectionFailed = (error?: unknown) =>
  BkNotification.Failure(refusalOf(error)?.Mensaje ?? t('common.checkYourConnection'))

/** Who has given up knows it already: a toast is enough. */
export const alertConnectionFailed = (error?: unknown) =>
  error instanceof GivenUp
    ? toastConnectionFailed()
    : BkNotification.Alert(refusalOf(error)?.Mensaje ?? t('common.checkYourConnection'), t('common.error'))

const LATE_MS = 6000

/** The screen is free, and the ERP goes on. */
export const tellRunsOn = (what?: string) =>
  BkNotification.Toast(what ? t('common.unconfirmed.runsOn', { what }) : t('common.stillWaiting'), LATE_MS)

export const tellNotSent = (what?: string) =>
  BkNotification.Failure(t('common.unconfirmed.notSent', { what }), LATE_MS)

function describeEnding([what, ending]: [string, Ending]) {
  if (ending === 'done') return t('common.unconfirmed.lateSuccess', { what })
  if (ending === 'unanswered') return t('common.unconfirmed.unanswered', { what })
  if (ending === 'unsent') return t('common.unconfirmed.notSent', { what })
  return t('common.unconfirmed.refused', { what, reason: ending.reason })
}

export function sentBy({ at, user = '' }: Pick<Unseen, 'at' | 'user'>) {
  const time = dayjs(at).format(dayjs(at).isSame(dayjs(), 'day') ? 'HH:mm' : 'DD/MM/YYYY HH:mm')
  return t('common.unconfirmed.sentBy', { time, user })
}

/** Work whose end nobody has waited for. */
export function tellUnseen({ what, endings }: Unseen, isDone = false, heading?: string) {
  const parts = Object.entries(endings)
  if (isDone) return BkNotification.Toast(parts.map(describeEnding).join('\n'), LATE_MS)
  const isNamed = parts.length === 1 && parts[0]![0] === what
  const lines = [heading, !isNamed && what, ...parts.map(describeEnding)].filter(Boolean)
  BkNotification.Alert(lines.join('\n\n'), t('common.unconfirmed.unfinished'))
}

/** After the sign-in: what a restart or a sign-out has left without an outcome. */
export function tellUnseenWork() {
  for (const work of takeUnseen()) tellUnseen(work, false, sentBy(work))
}

/** `what` was sent again or overtaken by something else, and has been recorded after all. */
export const tellArrivedTwice = (what: string | undefined, isSame: boolean) =>
  BkNotification.Alert(
    t(isSame ? 'common.unconfirmed.twice' : 'common.unconfirmed.overtaken', { what }),
    t('common.warning'),
  )

/** A dialog that shows says enough. */
export const tellStillWaiting = (what?: string) =>
  void (
    shownDialog.value ||
    BkNotification.Toast(what ? t('common.unconfirmed.waiting', { what }) : t('common.stillWaiting'))
  )
