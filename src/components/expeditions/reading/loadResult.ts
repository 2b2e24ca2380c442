/*
 * Turns the ERP's reply to a load into one message and the list of loaded pallets, looking at
 * refusals first, then at an empty result, and at success last.
 */
import type { Respuesta } from '@tillora/common/respuesta'
import type { PalesCargados } from '@tillora/common/sales/expedicion'
import { reasonOf } from '@/composables/useErpCall'
import type { Text } from '../expeditionKind'

export type LoadReply = Respuesta<never, PalesCargados>

/** What to tell of a load of one or more pallets. `loaded` is empty unless all of them went in. */
export function loadResultOf(reply: LoadReply, text: Text) {
  // A reply without `Tag` gives two empty lists and is dealt with below as an empty result.
  const loaded = reply.Tag?.OK?.map(({ tag }) => tag) ?? []
  const refused = reply.Tag?.ERROR ?? []
  const failure = (...parts: string[]) => ({ loaded: [], message: parts.join(' ') })

  if (refused[0]) {
    const { mensaje } = refused[0]
    // With 2 loaded and 1 refused, `loaded` still comes back empty, and the message adds the first
    // refusal's reason.
    if (loaded.length) return failure(text('commercialization.info.somePalletsNotLoaded'), mensaje)
    if (refused.length === 1) return failure(mensaje)
    const pallets = refused.map(({ tag }) => tag.NumeroSerie).join(', ')
    return failure(text('commercialization.info.palletsNotLoaded', { pallets }), mensaje)
  }
  // Undefined means that the ERP agreed but named no pallets, so callers must allow for having
  // nothing to tell.
  if (!loaded.length) return reply.Valor && reply.Tag ? undefined : failure(reasonOf(reply))

  const pallets = loaded.map(({ UnidadContenedora }) => UnidadContenedora?.NumeroSerie).join(', ')
  const message =
    loaded.length === 1
      ? text('commercialization.info.onePalletLoadedSuccessfully', { pallet: pallets })
      : text('commercialization.info.palletsLoadedSuccessfully', { pallets })
  return { loaded, message }
}
