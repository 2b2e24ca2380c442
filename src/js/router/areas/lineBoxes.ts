/*
 * Routes the pages for counting boxes per worker and for palletizing by box readings, the two
 * entry pages with a `form` each.
 */
import { ModuleProcessMappings } from '@tillora/common/moduleProcessMappings'
import type { PageRoute } from '@/js/common/pageStack'

/**
 * The submodule itself is given as `module` in the forms, not the `ProductionControl` that holds
 * it.
 */
const { IndividualProduction } = ModuleProcessMappings.ProductionControl.Submodules

export default [
  {
    path: '/production/individualProduction/countBoxPerWorker/FrmCountBoxPerWorkerHome',
    page: () => import('@/pages/production/lineBoxes/FrmCountBoxPerWorkerHome.vue'),
    form: { module: IndividualProduction, ...IndividualProduction.Processes.CountBoxPerWorker },
  },
  {
    path: '/production/countBoxPerWorker/FrmCountBoxPerWorkerLines',
    // Its path lacks the `individualProduction/` of the other two, so a common root would change
    // it.
    page: () => import('@/pages/production/lineBoxes/FrmCountBoxPerWorkerLines.vue'),
  },
  {
    path: '/production/individualProduction/palletizingWithBoxReadings/FrmBoxReadingsPalletizing',
    page: () => import('@/pages/production/lineBoxes/FrmBoxReadingsPalletizing.vue'),
    form: { module: IndividualProduction, ...IndividualProduction.Processes.BoxReadings },
  },
] satisfies PageRoute[]
