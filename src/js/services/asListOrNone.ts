import { verdictOf } from '@tillora/common/respuesta'
import { noneOrThrow } from '@/js/common/erp/failures'
import { asList, UnreadableReply } from './api'

const isRefusal = (reply: unknown) => verdictOf(reply)?.Valor === false

/** The operation itself may have asked for a list already. */
function refusalInsteadOfList(error: unknown) {
  if (error instanceof UnreadableReply && isRefusal(error.cause)) return error.cause as never
  throw error
}

/** For a bare list that the ERP may refuse because there is none. */
export async function asListOrNone<Row>(reply: Promise<Row[] | null>): Promise<Row[]> {
  const rows = await reply.catch(refusalInsteadOfList).catch(noneOrThrow<Row[]>)
  return isRefusal(rows) ? [] : asList(Promise.resolve(rows))
}
