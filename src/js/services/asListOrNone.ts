import { verdictOf } from '@tillora/common/respuesta'
import { noneOrThrow } from '@/js/common/erp/failures'
import { asList } from './api'

/** For a bare list that the ERP may refuse because there is none. */
export async function asListOrNone<Row>(reply: Promise<Row[] | null>): Promise<Row[]> {
  const rows = await reply.catch(noneOrThrow<Row[]>)
  return verdictOf(rows)?.Valor === false ? [] : asList(Promise.resolve(rows))
}
