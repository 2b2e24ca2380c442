/*
 * Lists the routes for dumping merchandise and for retrieving it, all under one root path. Each
 * component has its own dynamic import, so listing a route here loads nothing yet. The home route
 * alone spells out a `form`; the configuration is built by `popupForm` from a path and a loader.
 */
import { ModuleProcessMappings } from '@tillora/common/moduleProcessMappings'
import type { PageRoute } from '@/js/common/pageStack'
import { popupForm } from '../popupForm'

const { ProductionControl } = ModuleProcessMappings
/**
 * Each path starts with this, so `${ROOT}/dump/FrmDumpMerchandiseULView` begins with
 * `/production/traceability/dumpAndRecoverMerchandise/dump/`. Changing it moves all the routes at
 * once.
 */
const ROOT = '/production/traceability/dumpAndRecoverMerchandise'

export default [
  {
    path: `${ROOT}/FrmDumpMerchandiseLogisticUnitHome`,
    // The import path is written out in full, as the bundler must see it to split the page into
    // its own chunk.
    page: () => import('@/pages/production/dumping/FrmDumpMerchandiseLogisticUnitHome.vue'),
    form: { module: ProductionControl, ...ProductionControl.Processes.Dumping },
  },
  popupForm(
    `${ROOT}/FrmDumpMerchandiseConfiguration`,
    () => import('@/components/production/dumping/home/FrmDumpMerchandiseConfiguration.vue'),
  ),
  {
    path: `${ROOT}/dump/FrmReadingDumpMerchandiseLogisticUnit`,
    // The `dump/` of the path has no folder of its own: these components lie directly in
    // `dumping`.
    page: () => import('@/pages/production/dumping/FrmReadingDumpMerchandiseLogisticUnit.vue'),
  },
  {
    path: `${ROOT}/dump/FrmDumpMerchandiseULView`,
    page: () => import('@/pages/production/dumping/FrmDumpMerchandiseULView.vue'),
  },
  {
    path: `${ROOT}/dump/FrmDetailDumpMerchandise`,
    page: () => import('@/pages/production/dumping/FrmDetailDumpMerchandise.vue'),
  },
  {
    path: `${ROOT}/dump/FrmDumpMerchandiseSplitView`,
    page: () => import('@/pages/production/dumping/FrmDumpMerchandiseSplitView.vue'),
  },
  {
    path: `${ROOT}/FrmSummaryOfDumpsByFamily`,
    page: () => import('@/pages/production/dumping/FrmSummaryOfDumpsByFamily.vue'),
  },
  {
    path: `${ROOT}/retrieve/FrmRetrieveOverturnedMerchandise`,
    // Paths under `retrieve/` load from the folder `recovery`, so one cannot be derived from the
    // other.
    page: () => import('@/pages/production/dumping/recovery/FrmRetrieveOverturnedMerchandise.vue'),
  },
  {
    path: `${ROOT}/retrieve/FrmRetrieveOverturnedMerchandiseSplitView`,
    page: () => import('@/pages/production/dumping/recovery/FrmRetrieveOverturnedMerchandiseSplitView.vue'),
  },
  {
    path: `${ROOT}/retrieve/FrmRetrieveOverturnedMerchandiseULView`,
    page: () => import('@/pages/production/dumping/recovery/FrmRetrieveOverturnedMerchandiseULView.vue'),
  },
  {
    path: `${ROOT}/retrieve/FrmRetrieveOverturnedMerchandiseView`,
    page: () => import('@/pages/production/dumping/recovery/FrmRetrieveOverturnedMerchandiseView.vue'),
  },
  {
    path: `${ROOT}/FrmGenerateDumpDiscardsPallet`,
    page: () => import('@/pages/production/dumping/discards/FrmGenerateDumpDiscardsPallet.vue'),
  },
] satisfies PageRoute[]
