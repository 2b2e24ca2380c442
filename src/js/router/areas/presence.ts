/*
 * Gathers the routes for worker records, activity and access devices. Their forms fall under two
 * modules: ActivityControl directly, and AttendanceManagement as a submodule of PresenceControl.
 * Routes without a form are still reachable by path, but do not count as menu pages in
 * routes.test.ts.
 */
import { ModuleProcessMappings } from '@tillora/common/moduleProcessMappings'
import type { PageRoute } from '@/js/common/pageStack'

const { ActivityControl, PresenceControl } = ModuleProcessMappings
const { AttendanceManagement } = PresenceControl.Submodules

export default [
  {
    path: '/presence/workerRecords/workerRecords',
    page: () => import('@/pages/presence/FrmWorkerRecords.vue'),
    form: { module: AttendanceManagement, ...AttendanceManagement.Processes.AttendanceQuery },
  },
  {
    path: '/production/workerRecords/workersActivity',
    // The start of a path does not tell the module: '/production/workerRecords/workersActivity'
    // belongs to ActivityControl, and its page lies in the presence folder.
    page: () => import('@/pages/presence/FrmWorkersActivity.vue'),
    form: { module: ActivityControl, ...ActivityControl.Processes.WorkersActivity },
  },
  {
    path: '/production/workerRecords/newWorkerRecord',
    // Giving this route a form would make the catalogue test fail unless the demo menu also
    // offered its path.
    page: () => import('@/pages/presence/FrmNewWorkerRecord.vue'),
  },
  {
    path: '/presence/workerRecords/newMassiveRecords',
    page: () => import('@/pages/presence/FrmMassiveRecordsNew.vue'),
    form: { module: AttendanceManagement, ...AttendanceManagement.Processes.MassiveAttendanceRecords },
  },
  {
    path: '/presence/workerRecords/workerRecordsSearch',
    page: () => import('@/pages/presence/FrmWorkerRecordsSearch.vue'),
  },
  {
    path: '/production/accessDevice/accessDeviceActivity',
    page: () => import('@/pages/presence/FrmAccessDeviceActivity.vue'),
    form: { module: ActivityControl, ...ActivityControl.Processes.DeviceActivity },
  },
  {
    path: '/production/accessDevice/accessDeviceDetails',
    page: () => import('@/pages/presence/FrmAccessDeviceDetails.vue'),
  },
  {
    path: '/production/productionLines/productiveActivityLine',
    page: () => import('@/pages/presence/FrmProductiveActivityLine.vue'),
    form: { module: ActivityControl, ...ActivityControl.Processes.ProductiveActivityLine },
  },
] satisfies PageRoute[]
