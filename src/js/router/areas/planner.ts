/*
 * Declares the planner's single route; its form entry puts it among the paths that must match the
 * demo menu.
 */
import { ModuleProcessMappings } from '@tillora/common/moduleProcessMappings'
import type { PageRoute } from '@/js/common/pageStack'

const { ProductionControl } = ModuleProcessMappings

export default [
  {
    path: '/production/productionPlanner',
    page: () => import('@/pages/production/planner/FrmProductionPlannerHome.vue'),
    form: { module: ProductionControl, ...ProductionControl.Processes.ProductionPlanner },
  },
] satisfies PageRoute[]
