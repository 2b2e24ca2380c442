/*
 * Holds the routes of two planning status pages, which differ in how they are named. The first
 * takes its form entry from the ProductionControl mappings.
 */
import { ModuleProcessMappings } from '@tillora/common/moduleProcessMappings'
import type { PageRoute } from '@/js/common/pageStack'

const { ProductionControl } = ModuleProcessMappings

export default [
  {
    // Misspelt, as the ERP's menu holds it.
    path: '/production/roductionLines/productionLinesManagement/FrmProductionPlanningStatus',
    page: () => import('@/pages/production/planningStatus/FrmProductionPlanningStatus.vue'),
    form: { module: ProductionControl, ...ProductionControl.Processes.ProductionPlanningStatus },
  },
  {
    path: '/production/productionLines/productionLinesManagement/FrmProductionPlanningStatusComplete',
    // With a plain name and no form, this page stays out of the catalogue that routes.test.ts
    // compares with the demo menu.
    page: () => import('@/pages/production/planningStatus/FrmProductionPlanningStatusComplete.vue'),
    name: 'Pedidos completos',
  },
] satisfies PageRoute[]
