import type { Respuesta } from '@tillora/common/respuesta'
import { failureText, mensajeOf, reasonOf } from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { isAxiosError } from '@/js/utils/isAxiosError'

const responseOf = (error: unknown) => (isAxiosError(error) ? error.response : undefined)

/** The options of a call whose refusal and failure are told in one way. */
export const toldBy = (tell: (reason: string) => unknown) => ({
  onRefused: (refusal: Pick<Respuesta, 'Mensaje'>) => tell(reasonOf(refusal)),
  tellFailure: (error: unknown) => tell(failureText(error)),
})

export const alerted = (title: string) => toldBy(reason => BkNotification.Alert(reason, title))

export const toasted = toldBy(reason => BkNotification.Failure(reason))

/** For a write whose caller reloads by itself. */
export const noReload = { reload: () => {} }

/** A save is refused by an error status. Unlike after a server error, it is then sure that nothing was saved. */
export const withRefusal = <Reply>(reply: Promise<Reply>) =>
  reply.catch((error: unknown) => {
    const Mensaje = mensajeOf(error)
    if (!Mensaje || responseOf(error)!.status >= 500) throw error
    return { Valor: false, Mensaje } as never // `write` takes it for the refusal that it is.
  })
