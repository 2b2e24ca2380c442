/** What goes wrong with the requests whose path ends in `path`, or that run `procedure`. */
export interface Fault {
  path?: string
  procedure?: string
  /** Where one path takes several. */
  method?: string
  status?: number
  /** In place of the reply; a text goes out as it is. */
  body?: unknown
  /** The ERP refuses with this text, in the envelope that the operation answers with. */
  refusal?: string
  /** Alone, it only makes the ERP slow. */
  delayMs?: number
  /** For how many requests; default: all. */
  times?: number
  /** The work is done first. Without `status`, `body`, `refusal` or `delayMs` the reply is then lost. */
  afterWork?: boolean
  /** The reply waits for this. Only for tests in the same process. */
  until?: Promise<unknown>
}

export interface LoggedRequest {
  method: string
  path: string
  query: Record<string, string>
  headers: Record<string, string>
  body: unknown
}

export function matches({ path, procedure, method }: Fault, request: LoggedRequest) {
  if (method && method !== request.method) return false
  const { NombreSP = '' } = (request.body ?? {}) as { NombreSP?: string }
  if (procedure) return NombreSP.toLowerCase().endsWith(procedure.toLowerCase())
  return request.path.endsWith(path ?? '')
}

/** Undefined: the reply is to be lost. */
export async function answerWith(fault: Fault, work: () => Response) {
  const { status, body, delayMs, until, afterWork } = fault
  const done = afterWork ? work() : undefined
  if (delayMs) await new Promise(resolve => setTimeout(resolve, delayMs).unref())
  await until

  if (typeof body === 'string') return new Response(body, { status })
  if (status || body !== undefined) return Response.json(body ?? { Mensaje: 'Error' }, { status })
  if (delayMs || until) return done ?? work()
}
