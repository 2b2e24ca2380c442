/*
 * Declares the picking route, whose form belongs to the Palletized submodule although its page and
 * path lie outside the palletizing folders.
 */
import { ModuleProcessMappings } from '@tillora/common/moduleProcessMappings'
import type { PageRoute } from '@/js/common/pageStack'

const { Palletized } = ModuleProcessMappings.ProductionControl.Submodules

export default [
  {
    path: '/production/commercialization/picking/FrmPicking',
    page: () => import('@/pages/picking/FrmPicking.vue'),
    form: { module: Palletized, ...Palletized.Processes.Picking },
  },
] satisfies PageRoute[]
