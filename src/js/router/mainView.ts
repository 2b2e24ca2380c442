// What the app needs once somebody is signed in, and the start does without.
import { migrateParamsFromStores } from '@tillora/params'
import named from 'virtual:texts-and-icons/main-view'
import '@/js/common/everydayKitParts'
import { ANY_PATH, type PageRoute } from '@/js/common/pageStack'
import { addTextsAndIcons, withTextsAndIcons } from '@/js/common/textsAndIcons'
import HomePage from '@/pages/shell/HomePage.vue'
import { mainStack } from './index'
import { routes } from './routes'

export { default as MainView } from '@/pages/shell/MainView.vue'

/** Hosts for widgets that no page has yet. The release build leaves them out. */
const testRoutes = (): PageRoute[] =>
  Object.entries(import.meta.glob<Awaited<ReturnType<PageRoute['page']>>>('/e2e/pages/*.vue')).map(
    ([file, page]) => ({ path: file.replace(/.*\/(.*)\.vue/, '/test/$1'), page }),
  )

const onDemand: PageRoute[] = [
  ...routes,
  ...(import.meta.env.MODE === 'test' ? testRoutes() : []),
  { path: ANY_PATH, page: () => import('@/pages/shell/NotFound.vue') },
]

migrateParamsFromStores()
addTextsAndIcons(named)
mainStack.routes.push(
  { path: '/', page: async () => ({ default: HomePage }) },
  ...onDemand.map(route => ({ ...route, page: withTextsAndIcons(route.page) })),
)
