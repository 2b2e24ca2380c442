import { getRequestListener } from '@hono/node-server'
import type { Plugin } from 'vite'

/** Lets the development server answer as the stand-in ERP. */
export const demoErp = (): Plugin => ({
  name: 'demo-erp',
  apply: (_, { command, mode }) => command === 'serve' && mode !== 'test',
  async configureServer(server) {
    const { createDemoErp } = await server.ssrLoadModule('/packages/demo-erp/src/server.ts')
    const answer = getRequestListener(createDemoErp().app.fetch, { overrideGlobalObjects: false })
    server.middlewares.use((request, response, next) =>
      /^(\/erp)?\/(api|_control|files)\//.test(request.url ?? '') ? answer(request, response) : next(),
    )
  },
})
