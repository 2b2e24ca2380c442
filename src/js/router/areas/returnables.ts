/*
 * Holds the two routes for returnable packaging, of which only the home page is a catalogue form.
 */
import { ModuleProcessMappings } from '@tillora/common/moduleProcessMappings'
import type { PageRoute } from '@/js/common/pageStack'

const { Commercialisation } = ModuleProcessMappings
/**
 * Both routes refer to this same object, and the copy made in mainView.ts is shallow, so a change
 * to it at run time would reach both.
 */
const meta = { useNewStyles: true }

export default [
  {
    path: '/commercialisation/returnableManagement/frmReturnableManagement',
    page: () => import('@/pages/returnables/FrmReturnablePackagingHome.vue'),
    meta,
    form: { module: Commercialisation, ...Commercialisation.Processes.ReturnablesManagement },
  },
  {
    path: '/commercialisation/returnableManagement/frmNewReturnablesMovements',
    page: () => import('@/pages/returnables/FrmNewReturnablesMovements.vue'),
    meta,
  },
] satisfies PageRoute[]
