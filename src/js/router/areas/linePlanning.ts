/*
 * Lists two production-line forms as routes, each with a page imported dynamically and a form
 * entry built from the ProductionControl mappings. The glob in routes.ts picks up the default
 * export, so a page added here needs no further registration.
 */
import { ModuleProcessMappings } from '@tillora/common/moduleProcessMappings'
import type { PageRoute } from '@/js/common/pageStack'

const { ProductionControl } = ModuleProcessMappings

export default [
  {
    path: '/production/traceability/manageProductionLines/FrmManageProductionLines',
    page: () => import('@/pages/production/linePlanning/FrmManageProductionLines.vue'),
    loadAhead: true,
    form: { module: ProductionControl, ...ProductionControl.Processes.ManageProductionLines },
  },
  {
    path: '/production/traceability/manageProductionOutputs/FrmManageProductionOutputs',
    page: () => import('@/pages/production/linePlanning/FrmManageProductionOutputs.vue'),
    form: { module: ProductionControl, ...ProductionControl.Processes.ManageProductionOutputs },
  },
] satisfies PageRoute[]
