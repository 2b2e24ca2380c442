/*
 * Lists the routes of the auction pages, where each `page` imports its component only when called.
 * The first one alone has a `form`, which joins the module with the members of its process.
 */
import { ModuleProcessMappings } from '@tillora/common/moduleProcessMappings'
import type { PageRoute } from '@/js/common/pageStack'

const { Alhondiga } = ModuleProcessMappings
/**
 * One object shared by the four routes, so changing it through one would change it for the others.
 */
const meta = { useNewStyles: true }

export default [
  {
    path: '/alhondiga/auctions/frmAuctions',
    page: () => import('@/pages/auctions/FrmAuctions.vue'),
    meta,
    form: { module: Alhondiga, ...Alhondiga.Processes.ManageAuction },
  },
  {
    path: '/alhondiga/auctions/frmAuctionsOperations',
    page: () => import('@/pages/auctions/FrmAuctionsOperations.vue'),
    meta,
  },
  {
    path: '/alhondiga/auctions/frmAuctionsSalesOrderLine',
    page: () => import('@/pages/auctions/FrmAuctionsSalesOrderLine.vue'),
    meta,
  },
  {
    path: '/alhondiga/auctions/frmAuctionsSalesOrderNewLine',
    page: () => import('@/pages/auctions/FrmAuctionsSalesOrderNewLine.vue'),
    meta,
  },
] satisfies PageRoute[]
