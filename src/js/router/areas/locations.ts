/*
 * Declares the one route of location control, whose form entry comes from the ProductionControl
 * mappings. The table reaches the main stack through routes.ts and mainView.ts.
 */
import { ModuleProcessMappings } from '@tillora/common/moduleProcessMappings'
import type { PageRoute } from '@/js/common/pageStack'

const { ProductionControl } = ModuleProcessMappings

export default [
  {
    path: '/production/traceability/locationControl/FrmLocationControlHome',
    page: () => import('@/pages/production/locations/FrmLocationControlHome.vue'),
    form: { module: ProductionControl, ...ProductionControl.Processes.Locations },
    loadAhead: true, // It has to open without a connection.
  },
] satisfies PageRoute[]
