import { createAdaptorServer } from '@hono/node-server'
import { serveStatic } from '@hono/node-server/serve-static'
import { once } from 'node:events'
import type { Server } from 'node:http'
import type { AddressInfo } from 'node:net'
import { networkInterfaces } from 'node:os'
import type { DemoErp } from './server'

interface Place {
  /** Default: a free one. */
  port?: number
  host?: string
  /** A built app, to be served on the same address. */
  appFolder?: string
}

/** Where it listens on all of them, the address that a tablet in the same network can open. */
const reachable = (host: string) =>
  host === '0.0.0.0'
    ? (Object.values(networkInterfaces())
        .flatMap(addresses => addresses ?? [])
        .find(({ family, internal }) => family === 'IPv4' && !internal)?.address ?? '127.0.0.1')
    : host

export async function listen({ app }: DemoErp, { port = 0, host = '127.0.0.1', appFolder }: Place = {}) {
  if (appFolder) app.use(serveStatic({ root: appFolder }))
  // Node cuts the connection over longer ones; the ERP itself turns them down.
  const serverOptions = { maxHeaderSize: 1024 * 1024 }
  const server = createAdaptorServer({
    fetch: app.fetch,
    serverOptions,
    overrideGlobalObjects: false,
  }) as Server
  await once(server.listen(port, host), 'listening')

  return {
    url: `http://${reachable(host)}:${(server.address() as AddressInfo).port}`,
    close: () => server.close().closeAllConnections(),
  }
}
