/*
 * Plays the ERP over records in memory, in a Hono app that also takes control requests for faults,
 * resets, the log and the records. An ERP request is cut to its own path and logged, then goes to
 * work, or to answerWith when a planted fault matches. The work function finds the route, checks
 * the token and runs the handler. Records, log and faults belong to one createDemoErp call; the
 * routes are shared.
 */
import type { HttpBindings } from '@hono/node-server'
import { RESPONSE_ALREADY_SENT } from '@hono/node-server/utils/response'
import { Hono } from 'hono'
import { cors } from 'hono/cors'
import { DESPLIEGUE } from './areas/contracts/gis'
import { createDatos, joined, type DataSet, type Datos } from './data'
import { answerWith, matches, type Fault, type LoggedRequest } from './faults'
import { procedureRoute } from './procedure'
import { invalida, rechazada, Rechazo, type Ruta } from './route'

export type DemoErp = ReturnType<typeof createDemoErp>

/** The ERP's own part of an address, which may stand below any prefix. */
const ERP_PATH = /\/(api|files)\/.*/
const LOG_LENGTH = 5000
/** Some operations carry JSON in their query. */
const MAX_ADDRESS_LENGTH = 64 * 1024

const rutas = [...joined.routes.values(), procedureRoute(joined.procedures)]

const failure = (status: number, Mensaje: string) => Response.json({ Mensaje }, { status })

const routeOf = ({ method, path }: LoggedRequest) =>
  rutas.find(
    ruta =>
      ruta.method === method &&
      (ruta.path.endsWith('*') ? path.startsWith(ruta.path.slice(0, -1)) : ruta.path === path),
  )

const refusalOf = (ruta: Ruta | undefined, { message, codigo }: Rechazo) =>
  ruta?.lowerCase ? invalida(message) : rechazada(message, codigo)

/**
 * The envelope depends on the route of the request, so the body goes into a copy and the planted
 * fault stays as it was.
 */
const withRefusal = (fault: Fault, request: LoggedRequest): Fault =>
  fault.refusal === undefined
    ? fault
    : { ...fault, body: refusalOf(routeOf(request), new Rechazo(fault.refusal)) }

function work(datos: Datos, request: LoggedRequest, url: URL) {
  const { method, path, query, headers, body } = request
  const ruta = routeOf(request)
  if (!ruta) return failure(404, `Unknown operation ${method} ${path}`)
  // The whole authorization header must equal a token.
  const usuario = datos.sesiones.find(({ token }) => token === headers.authorization)?.usuario ?? ''
  if (!usuario && !ruta.open) return failure(401, 'Unknown token')

  try {
    const numero = (name: string) => Number(query[name] ?? 0)
    const reply = ruta.handle({ datos, usuario, query, numero, headers, url, body: body as never })
    // A handler that returns nothing answers null, because Response.json throws on undefined.
    return reply instanceof Response ? reply : Response.json(reply ?? null)
  } catch (error) {
    // A refusal goes out with status 200; its verdict is in the envelope. Other errors pass on to
    // Hono.
    if (error instanceof Rechazo) return Response.json(refusalOf(ruta, error))
    throw error
  }
}

/** Cut before the headers, the browser would send the request again by itself. */
function loseReply({ outgoing }: HttpBindings) {
  // Promises 100 bytes and sends one before the socket is destroyed. The origin header is set by
  // hand, as this write goes past the cors middleware.
  outgoing.writeHead(200, { 'Content-Length': 100, 'Access-Control-Allow-Origin': '*' })
  outgoing.write('{', () => outgoing.destroy())
  return RESPONSE_ALREADY_SENT
}

export function createDemoErp(set: DataSet = 'demo') {
  const app = new Hono<{ Bindings: HttpBindings }>()
  let faults: Fault[] = []

  // A reset puts a new object in erp.datos, so callers must read it from erp again instead of
  // keeping the old one.
  const erp = {
    app,
    datos: createDatos(set),
    requests: [] as LoggedRequest[],
    /** The newest fault that matches a request holds. */
    fail: (fault: Fault) => void faults.unshift({ ...fault }),
    mend: () => void (faults = []),
    reset(to = set) {
      erp.datos = createDatos(to)
      erp.requests = []
      erp.mend()
    },
  }
  const records = () => erp.datos as Record<string, unknown>

  // Unless the app that it serves brings its own.
  app.notFound(c => (c.req.path === '/deployment.json' ? c.json(DESPLIEGUE) : c.text('Not found', 404)))
  app.post('/_control/fail', async c => c.json(erp.fail(await c.req.json()) ?? null))
  app.post('/_control/reset', c => c.json(erp.reset(c.req.query('set') as DataSet | undefined) ?? null))
  app.get('/_control/requests', c => c.json(erp.requests))
  app.on(['GET', 'PUT'], '/_control/records/:name', async c => {
    const name = c.req.param('name')
    // Own names only, so an inherited one such as "toString" gets the 404.
    if (!Object.hasOwn(erp.datos, name)) return failure(404, `Unknown records ${name}`)
    if (c.req.method === 'PUT') records()[name] = await c.req.json()
    return Response.json(records()[name])
  })

  // Below the control requests: only the ERP answers pages of other origins.
  app.use(cors())
  app.use(async (c, next) => {
    // "/tenant/api/X" becomes "/api/X".
    const path = ERP_PATH.exec(c.req.path)?.[0]
    if (!path) return next()
    if (c.req.url.length > MAX_ADDRESS_LENGTH) return c.text('URI Too Long', 414)

    const body: unknown = JSON.parse((await c.req.text()) || 'null')
    const request = { method: c.req.method, path, query: c.req.query(), headers: c.req.header(), body }
    if (erp.requests.push(request) > LOG_LENGTH) erp.requests.shift()
    // The handler gets a clone, so what it changes in the body does not alter the log.
    const answer = () => work(erp.datos, structuredClone(request), new URL(c.req.url))

    // Without times a fault holds until mend; with times 2 it answers two requests, and at 0 it is
    // passed over.
    const fault = faults.find(fault => fault.times !== 0 && matches(fault, request))
    if (fault?.times) fault.times--
    const response = fault ? await answerWith(withRefusal(fault, request), answer) : answer()
    response?.headers.set('Cache-Control', 'no-store')
    return response ?? loseReply(c.env)
  })

  return erp
}
