import type { Respuesta } from '@tillora/common/respuesta'
import { failureText, reasonOf } from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'

/** The options of a call whose refusal and failure are told in one way. */
export const toldBy = (tell: (reason: string) => unknown) => ({
  onRefused: (refusal: Pick<Respuesta, 'Mensaje'>) => tell(reasonOf(refusal)),
  tellFailure: (error: unknown) => tell(failureText(error)),
})

export const alerted = (title: string) => toldBy(reason => BkNotification.Alert(reason, title))

export const toasted = toldBy(reason => BkNotification.Failure(reason))
