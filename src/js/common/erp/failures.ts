import type { Respuesta } from '@tillora/common/respuesta'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { t } from '@/js/i18n'
import { isAxiosError } from '@/js/utils/isAxiosError'

type Refusal = Pick<Respuesta, 'Mensaje'>

export const reasonOf = ({ Mensaje }: Refusal) => Mensaje || t('common.refusedByServer')

/** The user has stopped waiting, or the app has for them. The ERP may still do the work. */
export class GivenUp extends Error {}

/** A write had no network from its beginning to its end. */
export class Unsent extends Error {}

const statusOf = (error: unknown) => (isAxiosError(error) ? (error.response?.status ?? 0) : 0)

/** An error reply of the ERP may say why. */
const replyOf = (error: unknown) =>
  isAxiosError(error) ? (error.response?.data as Partial<Respuesta> | null | undefined) : undefined

/** With a status it did reach the server. Any other error than the request's own comes from work that is half done. */
export const unsentIfOffline = (error: unknown, wasOffline: boolean) =>
  wasOffline && isAxiosError(error) && !error.response ? new Unsent() : error

/** The token or the right was refused, and so the request was not looked at. */
export const wasNotDone = (error: unknown) => [401, 403].includes(statusOf(error))

/** The ERP may also refuse by a status. After a server error, though, half of the work may be done. */
export function refusalOf(error: unknown) {
  const status = statusOf(error)
  const { Mensaje, Codigo } = replyOf(error) ?? {}
  if (status >= 400 && status < 500 && status !== 401 && Mensaje) return { Valor: false, Mensaje, Codigo }
}

/** For the `catch` of a call: a refusal becomes its reply, and any other failure stays one. */
export function refusalOrThrow<Reply>(error: unknown) {
  const refusal = refusalOf(error)
  if (!refusal) throw error
  return refusal as Reply
}

/** The same for a read. What is forbidden stays a failure, or it would look like an empty list. */
export function noneOrThrow<Reply>(error: unknown) {
  if (wasNotDone(error)) throw error
  return refusalOrThrow<Reply>(error)
}

/** The same for a write. A status that turns it down is a refusal even without a reason. */
export function rejectionOrThrow<Reply>(error: unknown) {
  const status = statusOf(error)
  const isRejected = status >= 400 && status < 500 && ![401, 403, 408, 429].includes(status)
  if (!isRejected || replyOf(error)?.Mensaje) return refusalOrThrow<Reply>(error)
  return { Valor: false, Mensaje: noReplyText(error) } as Reply
}

/** After an answer of any status the user need not check the Wi-Fi. */
function noReplyText(error: unknown) {
  if (error instanceof Unsent) return t('common.unconfirmed.offline')
  const status = statusOf(error)
  return status ? t('common.answeredWithError', { status }) : t('common.checkYourConnection')
}

export const failureText = (error: unknown) => replyOf(error)?.Mensaje || noReplyText(error)

export const alertRefusal = (refusal: Refusal) => BkNotification.Alert(reasonOf(refusal), t('common.error'))
export const toastRefusal = (refusal: Refusal) => BkNotification.Failure(reasonOf(refusal))

/** Leaves out the text of a server error, which says nothing to the user. */
export const connectionText = (error: unknown) => refusalOf(error)?.Mensaje ?? noReplyText(error)

export const toastConnectionFailed = (error?: unknown) => BkNotification.Failure(connectionText(error))

/** Who has given up knows it already: a toast is enough. */
export const alertConnectionFailed = (error?: unknown, title = t('common.error')) =>
  error instanceof GivenUp ? toastConnectionFailed() : BkNotification.Alert(connectionText(error), title)

/** For a write that was not sent, because a read before it failed. Its screen may look as if all was done. */
export const alertUnsent = (what: string, error?: unknown) =>
  BkNotification.Alert(
    `${t('common.unconfirmed.notSent', { what })}\n\n${connectionText(error)}`,
    t('common.error'),
  )

/** When only the reload after a write fails, it must not sound as if the write had: the user would repeat it. */
export const alertNotLoaded = (error?: unknown) => alertConnectionFailed(error, t('common.notLoaded'))

/** The options of a call that toasts its refusal or missing reply. `text`: for a refusal without a reason. */
export const byToast = (text?: string) => ({
  onRefused: ({ Mensaje }: Refusal) => BkNotification.Failure(Mensaje || text || reasonOf({ Mensaje })),
  tellFailure: toastConnectionFailed,
})

/** The same by an alert, which `title` names. After a server error, too, it shows the ERP's reason. */
export const byAlert = (title = t('common.error')) => ({
  onRefused: (refusal: Refusal) => BkNotification.Alert(reasonOf(refusal), title),
  tellFailure: (error?: unknown) => BkNotification.Alert(failureText(error), title),
})
