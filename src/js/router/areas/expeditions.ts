/*
 * Lists the expedition routes, with and without a sales order. Pages that cannot work without a
 * record from their opener go through `needing`, which wraps the import and shows a substitute
 * when the record is not there. Three of those wrapped loaders serve two routes each, and the
 * second of each pair differs by its path and by the `sinPedido` prop.
 */
import { ModuleProcessMappings } from '@tillora/common/moduleProcessMappings'
import { h } from 'vue'
import type { PageRoute } from '@/js/common/pageStack'

const { Commercialisation } = ModuleProcessMappings
const ROOT = '/commercialisation/expedition'
/**
 * Tells a shared page which of its two routes opened it; the routes with an order pass no such
 * prop.
 */
const sinPedido = { sinPedido: true }

/** For a page that its opener hands a record. Opened by its bare path, it says that it has none. */
const needing = (prop: string, page: PageRoute['page']) => async () => {
  // Both are fetched together, before it is known which one is needed, so a failure of either
  // rejects the whole load.
  const [whole, bare] = await Promise.all([page(), import('@/pages/expeditions/NoExpeditionPage.vue')])
  return {
    // A functional component without declared props receives all that it is passed, so `prop`
    // needs no declaration. The choice is made at each render and by truthiness: null, 0 or an
    // empty string also lead to the substitute.
    default: (props: Record<string, unknown>) => (props[prop] ? h(whole.default, props) : h(bare.default)),
  }
}

const documentPage = needing(
  'expeditionDocument',
  () => import('@/pages/expeditions/FrmExpeditionDocument.vue'),
)
const headerPage = needing(
  'expeditionDocument',
  () => import('@/pages/expeditions/FrmExpeditionDocumentCompleteData.vue'),
)
/**
 * This one waits for `lineExpedition`: opened with just an `expeditionDocument`, it shows the
 * substitute.
 */
const loadingPage = needing(
  'lineExpedition',
  () => import('@/pages/expeditions/FrmExpeditionDocumentAddPale.vue'),
)

export default [
  {
    path: `${ROOT}/frmExpedition`,
    page: () => import('@/pages/expeditions/FrmExpedition.vue'),
    form: { module: Commercialisation, ...Commercialisation.Processes.Expeditions },
  },
  {
    path: `${ROOT}/frmExpeditionEditLines`,
    page: () => import('@/pages/expeditions/FrmExpeditionEditLines.vue'),
  },
  {
    path: `${ROOT}/frmExpeditionDocumentNew`,
    page: () => import('@/pages/expeditions/FrmExpeditionDocumentNew.vue'),
  },
  { path: `${ROOT}/frmExpeditionDocumentCompleteData`, page: headerPage },
  { path: `${ROOT}/frmExpeditionDocument/`, page: documentPage },
  { path: `${ROOT}/frmExpeditionDocumentAddPale`, page: loadingPage },
  {
    path: `${ROOT}/frmExpeditionSalesReceipt`,
    page: needing('expedition', () => import('@/pages/expeditions/FrmExpeditionSalesReceipt.vue')),
  },
  {
    path: `${ROOT}/frmExpeditionSalesReceiptData`,
    page: needing('albaran', () => import('@/pages/expeditions/FrmExpeditionSalesReceiptData.vue')),
  },
  {
    path: `${ROOT}/noSalesOrder/frmExpeditionNewNoSalesOrder`,
    // Not wrapped by `needing`, so it opens by its bare path too.
    page: () => import('@/pages/expeditions/FrmExpeditionNewNoSalesOrder.vue'),
  },
  {
    path: `${ROOT}/noSalesOrder/frmExpeditionDocumentNoSalesCompleteData`,
    page: headerPage,
    props: sinPedido,
  },
  { path: `${ROOT}/noSalesOrder/frmExpeditionDocumentNoSales`, page: documentPage, props: sinPedido },
  { path: `${ROOT}/noSalesOrder/frmExpeditionDocumentAddPaleNoSales`, page: loadingPage, props: sinPedido },
] satisfies PageRoute[]
