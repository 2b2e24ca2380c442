import type { PageRoute } from '@/js/common/pageStack'

export default [
  {
    path: '/presence/workerRecords/workerRecords',
    page: () => import('@/pages/presence/FrmWorkerRecords.vue'),
  },
  {
    path: '/production/workerRecords/workersActivity',
    page: () => import('@/pages/presence/FrmWorkersActivity.vue'),
  },
  {
    path: '/production/workerRecords/newWorkerRecord',
    page: () => import('@/pages/presence/FrmNewWorkerRecord.vue'),
  },
  {
    path: '/presence/workerRecords/newMassiveRecords',
    page: () => import('@/pages/presence/FrmMassiveRecordsNew.vue'),
  },
  {
    path: '/presence/workerRecords/workerRecordsSearch',
    page: () => import('@/pages/presence/FrmWorkerRecordsSearch.vue'),
  },
  {
    path: '/production/accessDevice/accessDeviceActivity',
    page: () => import('@/pages/presence/FrmAccessDeviceActivity.vue'),
  },
  {
    path: '/production/accessDevice/accessDeviceDetails',
    page: () => import('@/pages/presence/FrmAccessDeviceDetails.vue'),
  },
  {
    path: '/production/productionLines/productiveActivityLine',
    page: () => import('@/pages/presence/FrmProductiveActivityLine.vue'),
  },
] satisfies PageRoute[]
