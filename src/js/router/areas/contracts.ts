/*
 * Lists the routes for farmers, fields, crops and contracts, then gives each the same `loadAhead`
 * in the export.
 */
import { ModuleProcessMappings } from '@tillora/common/moduleProcessMappings'
import type { PageRoute } from '@/js/common/pageStack'

const { Commercialisation } = ModuleProcessMappings
/**
 * Both the path of the first route and the `loadAhead` of all: they stay equal only through this
 * constant.
 */
const FARMERS = '/commercialisation/contracts/frmContracts'

/**
 * The editor's import starts first but is not awaited, so it does not hold up the page. Its
 * failure is swallowed here, while a failure of the page's own import still reaches the caller.
 */
function loadFieldPage() {
  import('@/components/contracts/map/GISEditorSigpac.vue').catch(() => {}) // Its button loads it otherwise.
  return import('@/pages/contracts/NewFieldPage.vue')
}

const routes: PageRoute[] = [
  {
    path: FARMERS,
    page: () => import('@/pages/contracts/FarmersPage.vue'),
    form: { module: Commercialisation, ...Commercialisation.Processes.PurchaseContracts },
  },
  { path: '/farmers/:farmerID', page: () => import('@/pages/contracts/FarmerDetailPage.vue') },
  { path: '/new-farmer', page: () => import('@/pages/contracts/NewFarmerPage.vue') },
  { path: '/new-farmer-wizzard/', page: () => import('@/pages/contracts/NewFarmerWizzardPage.vue') },
  { path: '/new-field/', page: loadFieldPage, props: { farmerId: 0 } },
  { path: '/new-crop/', page: () => import('@/pages/contracts/NewCropPage.vue') },
  { path: '/new-contract/', page: () => import('@/pages/contracts/NewContractPage.vue') },
  { path: '/contracts/', page: () => import('@/pages/contracts/ContractsPage.vue') },
]

// In the field a browser can no longer fetch them.
export default routes.map(route => ({ ...route, loadAhead: FARMERS }))
