/*
 * Routes the kilo record page, imported on demand, with a `form` that joins its module and the
 * members of its process.
 */
import { ModuleProcessMappings } from '@tillora/common/moduleProcessMappings'
import type { PageRoute } from '@/js/common/pageStack'

const { ProductionControl } = ModuleProcessMappings

export default [
  {
    path: '/production/traceability/frmKiloRecord',
    page: () => import('@/pages/production/kilos/FrmKiloRecord.vue'),
    form: { module: ProductionControl, ...ProductionControl.Processes.KiloRecord },
  },
] satisfies PageRoute[]
