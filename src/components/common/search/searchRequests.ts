import { cargaDe, type Respuesta, type SPApp } from '@tillora/common/respuesta'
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
  return reply == null ? undefined : recordsOf<T>(reply)
}

/** Null when the ERP has found nothing; undefined when the source has given up. */
export async function requestMatches<T>(source: SearchSource<T>, text: string, isScanned = false) {
  if (source.procedureForSearch) return orNothing(await runProcedure(source.procedureForSearch, text))
  if (!source.endPointForCodeSearch) {
    const list = await requestList(source)
    return list && orNothing(recordsContaining(list, source.propertyEntityShownInput, text, isScanned))
  }

  const reply = await source.endPointForCodeSearch(text, isScanned)
  if (reply == null) return
  if (isEnvelope(reply)) return reply.Valor ? recordsOf<T>(reply) : null
  return orNothing(recordsOf<T>(reply))
}
