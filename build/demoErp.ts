import { getRequestListener } from '@hono/node-server'
import { existsSync } from 'node:fs'
import type { Plugin } from 'vite'

/** A development build asks its own origin, below the last segment of the server address that is set in it. */
function proxyTo(target: string) {
  const route = `/${target.replace(/\/$/, '').split('/').at(-1)}`
  const rewrite = (path: string) => path.slice(route.length)
  return { [`${route}/api/`]: { target, changeOrigin: true, rewrite } }
}

/** Lets the development server answer as the stand-in ERP, and forward to the real one at `realUrl`. */
export const demoErp = (realUrl = process.env.ERP_URL): Plugin => ({
  name: 'demo-erp',
  apply: (_, { command, mode }) => command === 'serve' && mode !== 'test',
  config: () => ({ server: { proxy: realUrl ? proxyTo(realUrl) : undefined } }),
  async configureServer(server) {
    const { createDemoErp } = await server.ssrLoadModule('/packages/demo-erp/src/server.ts')
    const answer = getRequestListener(createDemoErp().app.fetch, { overrideGlobalObjects: false })
    const ownPaths = realUrl ? /^\/(api|_control|files)\// : /^(\/erp)?\/(api|_control|files)\//
    const isOwn = (url = '') =>
      ownPaths.test(url) || (url === '/deployment.json' && !existsSync(`public${url}`))
    server.middlewares.use((request, response, next) =>
      isOwn(request.url) ? answer(request, response) : next(),
    )
  },
})
