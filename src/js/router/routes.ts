import type { PageRoute } from '@/js/common/pageStack'
import { internalRoutes } from './internal'
import { productionRoutes } from './production'
import { reportRoutes } from './reports'
import { shellRoutes } from './shell'

/** The tables of all areas. The ERP's menu holds these paths, so none of them may change. */
export const routes: PageRoute[] = [...shellRoutes, ...productionRoutes, ...reportRoutes, ...internalRoutes]
