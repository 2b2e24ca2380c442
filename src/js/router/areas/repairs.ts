/*
 * Holds the routes for repair parts and repair interventions. Only the two entry pages carry a
 * form from the Repairs mappings; the pages for creating, viewing, signing and finishing a part
 * have just a path and a loader.
 */
import { ModuleProcessMappings } from '@tillora/common/moduleProcessMappings'
import type { PageRoute } from '@/js/common/pageStack'

const { Repairs } = ModuleProcessMappings

export default [
  {
    path: '/repairs/repairParts',
    page: () => import('@/pages/repairs/repairParts/FrmRepairPartsIndex.vue'),
    form: { module: Repairs, ...Repairs.Processes.RepairParts },
  },
  {
    path: '/repairs/repairParts/createPart',
    // Has no form, like the three routes after it, so the catalogue test does not expect these
    // paths in the demo menu.
    page: () => import('@/pages/repairs/repairParts/FrmRepairPartsCreatePart.vue'),
  },
  {
    path: '/repairs/repairParts/details',
    page: () => import('@/pages/repairs/repairParts/FrmRepairPartsDetail.vue'),
  },
  {
    path: '/repairs/repairParts/sign',
    page: () => import('@/pages/repairs/repairParts/FrmRepairPartsSign.vue'),
  },
  {
    path: '/repairs/repairParts/finishReport',
    page: () => import('@/pages/repairs/repairParts/FrmRepairPartsFinishReport.vue'),
  },
  {
    path: '/repairs/repairsInterventions',
    page: () => import('@/pages/repairs/repairsInterventions/FrmRepairsInterventions.vue'),
    form: { module: Repairs, ...Repairs.Processes.RepairInterventions },
  },
] satisfies PageRoute[]
