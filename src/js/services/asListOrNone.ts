import { verdictOf, type Respuesta } from '@tillora/common/respuesta'
import { noneOrThrow } from '@/js/common/erp/failures'
import { asList, UnreadableReply } from './api'

function refusalIn(reply: unknown) {
  const verdict = verdictOf(reply)
  return verdict?.Valor === false ? verdict : undefined
}

/** The operation itself may have asked for a list already. */
function refusalInsteadOfList(error: unknown) {
  if (error instanceof UnreadableReply && refusalIn(error.cause)) return error.cause as never
  throw error
}

/** For a bare list that the ERP may refuse because there is none. `onRefused` is for who has to tell why. */
export async function asListOrNone<Row>(
  reply: Promise<Row[] | null>,
  onRefused?: (refusal: Respuesta) => unknown,
): Promise<Row[]> {
  const rows = await reply.catch(refusalInsteadOfList).catch(noneOrThrow<Row[]>)
  const refusal = refusalIn(rows)
  if (!refusal) return asList(Promise.resolve(rows))
  onRefused?.(refusal)
  return []
}
