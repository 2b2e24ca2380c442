/*
 * Routes the reports form, the page for a report's parameters and the one that displays it. Only
 * the first has a form, named by a literal.
 */
import { ModuleProcessMappings } from '@tillora/common/moduleProcessMappings'
import type { PageRoute } from '@/js/common/pageStack'

export default [
  {
    path: '/common/reports/frmReports',
    page: () => import('@/pages/reports/ReportsPage.vue'),
    form: { module: ModuleProcessMappings.Reports, Name: 'Informes' },
  },
  { path: '/report-complete-params/', page: () => import('@/pages/reports/ReportParamsPage.vue') },
  { path: '/display-report/', page: () => import('@/pages/reports/DisplayReportPage.vue') },
] satisfies PageRoute[]
