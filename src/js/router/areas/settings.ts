/*
 * Routes the settings page and its contract sync page, whose loadAhead holds the path of another
 * page instead of true.
 */
import type { PageRoute } from '@/js/common/pageStack'

export default [
  { path: '/settings/', page: () => import('@/pages/settings/FrmSettings.vue') },
  {
    path: '/settings/syncContracts/',
    page: () => import('@/pages/settings/FrmSettingsSyncContracts.vue'),
    loadAhead: '/commercialisation/contracts/frmContracts',
  },
] satisfies PageRoute[]
