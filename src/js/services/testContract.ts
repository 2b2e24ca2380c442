import { expect, it, vi } from 'vitest'
import { fakeErp } from './fakeErp'

export type Operations = Record<string, (...args: unknown[]) => Promise<unknown>>

export interface Contract {
  /**
   * Blocks of a root and its rows, after a heading. A row: function, method, path, and then where each
   * argument goes, in order:
   *   key  query value    key:json  JSON text in the query    key:Id  the record's id in the query
   *   BODY  the body      BODY.Field  part of the body        field>key  field of the one record argument
   * And two that take no argument:  key=value  fixed query value    NULL  the body "null"
   */
  endpoints: string
  /** Function, arguments, and the procedure, parameters in order and entity that they must give. */
  procedures: [string, unknown[], string, Record<string, unknown>, string][]
  /** Function, arguments, and the query that they must give: defaults and values that are left out. */
  queries: [string, unknown[], object][]
}

/** The time at which the procedures are called. */
export const NOW = '2025-03-05T10:00:00.000Z'

const endpointsOf = (text: string) =>
  text
    .split('\n\n')
    .slice(1)
    .flatMap(block => {
      const [root, ...rows] = block.trim().split('\n')
      return rows.map(row => {
        const [name = '', method, path, ...places] = row.split(' ')
        return { name, method, path: `${root}${path}`, places }
      })
    })

/** Arguments that all differ, and the request that they must give. */
function exampleOf(places: string[]) {
  const args: unknown[] = []
  const record: Record<string, string> = {}
  const query: Record<string, string> = {}
  let body: unknown
  for (const [i, place] of places.entries()) {
    const [key = '', sign, rest = ''] = place.split(/([=>:.])/)
    const text = `a ${i}&ñ`
    const list = [{ Id: i }]
    if (key === 'NULL') body = null
    else if (sign === '=') query[key] = rest
    else if (sign === '>') query[rest] = record[key] = text
    else if (rest === 'Id') args.push({ Id: (query[key] = text) })
    else {
      args.push(sign || key === 'BODY' ? list : text)
      if (key === 'BODY') body = sign ? { ...(body as object), [rest]: list } : list
      else query[key] = sign ? JSON.stringify(list) : text
    }
  }
  return { args: Object.keys(record).length ? [record] : args, query, body }
}

/** For unit tests: holds every one of the operations to what the ERP expects of it. */
export function testContract(operations: Operations, contract: Contract) {
  const erp = fakeErp()
  const endpoints = endpointsOf(contract.endpoints)

  it.each(endpoints)('$name is $method $path', async ({ name, method, path, places }) => {
    const { args, query, body } = exampleOf(places)
    await operations[name]!(...args)
    expect(erp.requests).toEqual([{ method, path, query, body }])
  })

  it.each(contract.procedures)('%s with %j runs %s', async (name, args, NombreSP, valores, EntidadMapear) => {
    vi.setSystemTime(NOW)
    await operations[name]!(...args)
    const Parametros = Object.entries(valores).map(([NombreParametro, Valor]) => ({ NombreParametro, Valor }))
    const body = { Parametros, NombreSP, TipoRespuesta: 2, EntidadMapear }
    expect(erp.requests).toEqual([{ method: 'POST', path: '/api/EjecutarSPERP', query: {}, body }])
  })

  it.each(contract.queries)('%s with %j sends %j', async (name, args, query) => {
    await operations[name]!(...args)
    expect(erp.requests[0]?.query).toEqual(query)
  })

  it('leaves no operation out', () => {
    const tested = [...endpoints.map(({ name }) => name), ...contract.procedures.map(([name]) => name)]
    expect(new Set(Object.keys(operations))).toEqual(new Set(tested))
  })

  return erp
}
