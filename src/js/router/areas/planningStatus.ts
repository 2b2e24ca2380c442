import { ModuleProcessMappings } from '@tillora/common/moduleProcessMappings'
import type { PageRoute } from '@/js/common/pageStack'

const { ProductionControl } = ModuleProcessMappings
const form = { module: ProductionControl, ...ProductionControl.Processes.ProductionPlanningStatus }

export default [
  {
    // Misspelt, as the ERP's menu holds it.
    path: '/production/roductionLines/productionLinesManagement/FrmProductionPlanningStatus',
    page: () => import('@/pages/production/planningStatus/FrmProductionPlanningStatus.vue'),
    form,
  },
  {
    path: '/production/productionLines/productionLinesManagement/FrmProductionPlanningStatusComplete',
    page: () => import('@/pages/production/planningStatus/FrmProductionPlanningStatusComplete.vue'),
    form,
  },
] satisfies PageRoute[]
