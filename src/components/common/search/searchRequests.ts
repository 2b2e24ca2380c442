import { cargaDe, cargaLegibleDe, type Respuesta, type SPApp } from '@tillora/common/respuesta'
import { toastRefusal } from '@/js/common/erp/failures'
import { UnreadableReply } from '@/js/services/api'
import { callExecuteSPERP } from '@/js/services/procedures'
import { recordsContaining } from './searchRecords'
import type { SearchReply, SearchSource } from './searchTypes'

/** The text goes after the first parameter's prefix. The screen's descriptor stays as it is. */
function runProcedure<T>({ NombreSP, Parametros, EntidadMapear }: SPApp<T>, text: string) {
  const filled = Parametros.map((parametro, index) => {
    const prefix = /^[^:]*:/.exec(String(parametro.Valor))?.[0] ?? ''
    return index ? parametro : { ...parametro, Valor: prefix + text }
  })
  return callExecuteSPERP<T>(NombreSP, filled, EntidadMapear)
}

/** Some records have a `Valor` too, but no envelope has an `Id`. */
const isEnvelope = <T>(reply: SearchReply<T>): reply is Respuesta<T | T[]> =>
  !!reply && typeof reply === 'object' && ('Valor' in reply || 'Mensaje' in reply) && !('Id' in reply)

function recordsOf<T>(reply: SearchReply<T>) {
  const found = isEnvelope(reply) ? cargaDe(reply) : reply
  if (!found || typeof found !== 'object') throw new UnreadableReply('The reply holds no records')
  return (Array.isArray(found) ? found : [found]) as T[]
}

const orNothing = <T>(records: T[]) => (records.length ? records : null)

/** Every candidate of the ERP; undefined when the source has given up. */
export async function requestList<T>(source: SearchSource<T>, text = '') {
  if (source.procedureForSearch) return runProcedure(source.procedureForSearch, text)
  const reply = await source.endPointForList?.()
  if (reply == null) return
  // A refusal may hold the list all the same.
  if (isEnvelope(reply) && !reply.Valor && !cargaLegibleDe(reply)) return void toastRefusal(reply)
  return recordsOf<T>(reply)
}

/** Null when the ERP has found nothing; undefined when the source has given up. */
export async function requestMatches<T>(
  source: SearchSource<T>,
  text: string,
  isScanned = false,
  isTyped = !isScanned,
) {
  if (source.procedureForSearch) return orNothing(await runProcedure(source.procedureForSearch, text))
  const { endPointForCodeSearch: search, findsCodesOnly, propertyEntityShownInput } = source
  if (search) {
    const reply = await search(text, isScanned)
    if (reply == null) return
    const isRefused = isEnvelope(reply) && !reply.Valor
    const found = isRefused ? null : isEnvelope(reply) ? recordsOf<T>(reply) : orNothing(recordsOf<T>(reply))
    if (found || !isTyped || !findsCodesOnly) return found
  }
  const list = await requestList(source)
  // A part of a code may be another record's.
  const fields = search ? 'Nombre' : propertyEntityShownInput
  return list && orNothing(recordsContaining(list, fields, text, isScanned))
}
