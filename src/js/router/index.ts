import { ANY_PATH, createPageStack, type PageRoute } from '@/js/common/pageStack'
import { routes } from './routes'

/** Hosts for widgets that no page has yet. The release build leaves them out. */
const testRoutes = (): PageRoute[] =>
  Object.entries(import.meta.glob<Awaited<ReturnType<PageRoute['page']>>>('/e2e/pages/*.vue')).map(
    ([file, page]) => ({ path: file.replace(/.*\/(.*)\.vue/, '/test/$1'), page }),
  )

export const mainStack = createPageStack([
  ...routes,
  ...(import.meta.env.MODE === 'test' ? testRoutes() : []),
  { path: ANY_PATH, page: () => import('@/pages/shell/NotFound.vue') },
])
