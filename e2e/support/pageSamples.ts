/*
 * Tells for each listed page how to bring the app there with real content, and which text proves
 * that the content has arrived. An entry either drives the page helpers of the other suites, as a
 * user would, or opens the path with props. The builders above the table do the way in that
 * several pages share, so that entries of one area differ mostly in their last step. Loading the
 * table opens nothing: the work begins when a reach is called with a scene, whose app and ERP it
 * uses.
 */
import { porId } from '@tillora/demo-erp/packing/buscar'
import { ENVASADOS } from '@tillora/demo-erp/packing/seeds/confecciones'
import type { Scene } from '../fixtures'
import { auction } from '../auctions/auctionPage'
import { BATCH, BATCH_RECOVERY, dumpingPages, UNIT, UNIT_RECOVERY } from '../dumping/dumpingPages'
import { expeditionPages, LIST as EXPEDITIONS } from '../expeditions/expeditionPages'
import { countPage } from '../inventory/countPage'
import { openForm, openFormsPage } from '../palletizing/forms/formsPage'
import { fillRecord } from '../presence/presencePages'
import { IRENE, LIST as REPAIRS, openDetails, parteOf } from '../repairs/repairs'
import { returnables } from '../returnables/returnablesPage'
import { salesOrders, SEARCH } from '../salesOrders/salesOrderPages'
import { PICKING, PUT_AWAY } from '../warehouse/warehousePage'
import { button } from './buttons'
import { searchField } from './searchField'

/**
 * Both are folders without a slash at the end, so what is appended has to begin with one.
 */
const DUMPING = '/production/traceability/dumpAndRecoverMerchandise'
const PALLETIZING = '/production/traceability/palletizing'

/**
 * One page and the proof that it has its subject. The text in shows must come with the subject: a
 * title that the bare page has as well would pass with nothing handed over.
 */
interface Sample {
  /** Opens the page once; as a user does, where that is how it gets what its opener really hands it. */
  reach: (scene: Scene) => Promise<unknown>
  /** For a page that is handed nothing: what its user begins with, each time. */
  begin?: (scene: Scene) => Promise<unknown>
  /** Something that the page lacks when it is opened bare. */
  shows: string | RegExp
  leavesOnFailure?: boolean
  contracts?: boolean
}

/**
 * The further step after a builder's way in. It gets the page helper that made that way, and the
 * scene for what has to go through the app itself.
 */
type Then<Pages> = (at: Pages, scene: Scene) => Promise<unknown>

/**
 * Called twice: in the table with the start and the step, and later, as reach, with the scene.
 * Without a step the page that opens first is itself the sample, as for dumping('Volcar').
 */
const dumping =
  (start: 'Volcar' | 'Recuperar', then?: Then<ReturnType<typeof dumpingPages>>) => async (scene: Scene) => {
    const at = dumpingPages(scene)
    await at.open(start)
    await then?.(at, scene)
  }

/** With what the form's host leaves in the store. */
const palletizingForm =
  (form: string) =>
  async ({ page, app, erp }: Scene) => {
    // The selections must be there before the form opens, as it is opened by its path alone and
    // gets no props. Batch 192 comes from this scene's own ERP data, not from a copy written here.
    await openFormsPage(app, erp, 61, {
      selections: {
        partidaSeleccionada: { Partida: porId(erp.datos.partidas, 192) },
        tipoEnvasadoElementoProduccionSeleccionado: ENVASADOS.clemenvilla,
      },
    })
    // First the orders form, then the wanted one by its path:
    // palletizingForm('FrmLineItemEditing') ends on the palletizing folder plus
    // /FrmLineItemEditing.
    await openForm(page, 'Pedidos')
    await app.open(`${PALLETIZING}/${form}`)
  }

/**
 * The expedition orders that samples may use, each with the group under which it is opened. The
 * keys are also the type of expedition()'s number, so another order does not compile until it has
 * its group here.
 */
const GROUPS = { 120: 'Cargas terminadas', 121: 'Cargas en curso', 123: 'Cargas pendientes' }

/**
 * expedition(121) opens order 121 under 'Cargas en curso' and stops there; with a step it goes on
 * from the open order, for example to its first line with openLinea(0).
 */
const expedition =
  (numero: keyof typeof GROUPS, then?: Then<ReturnType<typeof expeditionPages>>) => async (scene: Scene) => {
    const at = expeditionPages(scene)
    await at.openOrden(numero, GROUPS[numero])
    await then?.(at, scene)
  }

/**
 * No order is named, so all these samples start from the one that openOrder() picks. They differ
 * in the line or button they go on to.
 */
const salesOrder = (then?: Then<ReturnType<typeof salesOrders>>) => async (scene: Scene) => {
  const at = salesOrders(scene)
  await at.openOrder()
  await then?.(at, scene)
}

/**
 * Hands over the worker's whole record, under the name that the page expects: with 'worker' and
 * 54_001 the props are { worker: the record with that Id }. If no record has the Id, the prop is
 * undefined and the page opens without its subject.
 */
const withWorker =
  (path: string, prop: string, id: number) =>
  ({ app, erp }: Scene) =>
    app.open(path, { [prop]: erp.datos.trabajadores.find(({ Id }) => Id === id) })

/**
 * Stops at the order's lines, which are a sample themselves and the way to the page for a new
 * line.
 */
async function openOrderLines(scene: Scene) {
  const at = auction(scene)
  await at.openPartidas()
  await at.button('Opciones').click()
  await at.option('Línea de pedido').click()
}

/** Pages that are handed their subject, by props or through a store. The keys are the ends of their paths. */
export const PAGE_SAMPLES: Record<string, Sample> = {
  '/frmAuctionsOperations': { reach: scene => auction(scene).openListin('Bernal'), shows: 'Bernal' },
  '/frmAuctionsSalesOrderLine': { reach: openOrderLines, shows: 'Pedido - A / 5001' },
  '/frmAuctionsSalesOrderNewLine': {
    // openOrderLines gives no helper back, so a second one is made for the same scene. The tap has
    // to wait for it to finish, since the button is on the page it ends on.
    reach: scene => openOrderLines(scene).then(() => auction(scene).button('Crear línea nueva').click()),
    shows: 'CAJ20',
  },

  '/new-field/': {
    // The props hold only ids. Field 3 is also the one handed to the contracts page below, and so
    // both look for the same name.
    reach: ({ app }) => app.open('/new-field/', { farmerId: 2, fieldId: 3 }),
    shows: 'La Casella',
    contracts: true,
  },
  '/new-farmer-wizzard/': {
    // Goes through the farmer's own page, because its edit button decides what the wizard is
    // handed.
    async reach({ app }) {
      await app.open('/farmers/2')
      await button(app.screen, 'Editar Agricultor').click()
    },
    shows: 'Amparo',
    contracts: true,
  },
  '/contracts/': {
    reach: ({ app }) => app.open('/contracts/', { fieldId: 3 }),
    shows: 'La Casella',
    contracts: true,
  },

  '/FrmReadingDumpMerchandiseLogisticUnit': { reach: dumping('Volcar'), shows: '20006' },
  '/FrmDumpMerchandiseULView': { reach: dumping('Volcar', at => at.read('41501', UNIT)), shows: '41501' },
  '/FrmDetailDumpMerchandise': {
    reach: dumping('Volcar', at => at.read('41503', UNIT).then(() => at.tapCard('Limón', BATCH))),
    shows: 'Limón',
  },
  '/FrmDumpMerchandiseSplitView': {
    reach: dumping('Volcar', at => at.read('4101', BATCH, 'Partida')),
    shows: 'P/4101',
  },
  '/FrmSummaryOfDumpsByFamily': {
    reach: dumping('Volcar', async at => {
      // The families are tapped on the view by products, so this switch comes first. The number
      // before the name is left open in the expected text.
      await at.button('Por productos').click()
      await at.tapCard('Envases', 'Volcados de la familia')
    }),
    shows: /\d+ Envases/,
  },
  '/FrmRetrieveOverturnedMerchandise': { reach: dumping('Recuperar'), shows: '20006' },
  '/FrmRetrieveOverturnedMerchandiseSplitView': {
    reach: dumping('Recuperar', at => at.tapCard('20006', BATCH_RECOVERY)),
    shows: 'Registrar destrío',
  },
  '/FrmRetrieveOverturnedMerchandiseULView': {
    reach: dumping('Recuperar', at => at.read('41533', UNIT_RECOVERY)),
    shows: '41533',
  },
  '/FrmRetrieveOverturnedMerchandiseView': {
    reach: dumping('Recuperar', async (at, { app }) => {
      // The card is tapped first, so that the page opens on top of a chosen batch. Its own prop
      // holds nothing but an Id, so the variety it must show cannot come from the props.
      await at.tapCard('20006', BATCH_RECOVERY)
      await app.open(`${DUMPING}/retrieve/FrmRetrieveOverturnedMerchandiseView`, { partida: { Id: 187 } })
    }),
    shows: 'Lane Late',
  },
  '/FrmDumpMerchandiseConfiguration': {
    reach: dumping('Volcar', (_, { app }) => app.open(`${DUMPING}/FrmDumpMerchandiseConfiguration`)),
    shows: 'Volcador 1',
  },
  '/FrmGenerateDumpDiscardsPallet': {
    reach: dumping('Recuperar', async at => {
      // The same way as to the split view above, and one tap further.
      await at.tapCard('20006', BATCH_RECOVERY)
      await at.button('Registrar destrío').click()
    }),
    shows: '20006',
  },

  '/FrmEditionSelectionPreparationCalibration': {
    reach: palletizingForm('FrmEditionSelectionPreparationCalibration'),
    shows: 'Clemenvilla',
  },
  '/FrmFamilyPreparationTemplatesModels': {
    reach: palletizingForm('FrmFamilyPreparationTemplatesModels'),
    shows: 'Lane Late',
  },
  '/FrmLineItemEditing': { reach: palletizingForm('FrmLineItemEditing'), shows: 'Clemenvilla' },
  '/FrmNewPalletWithoutPlannedOrder': {
    reach: palletizingForm('FrmNewPalletWithoutPlannedOrder'),
    shows: 'Calibres grandes',
  },
  '/FrmPlannedOrdersPalletizingPoint': {
    reach: palletizingForm('FrmPlannedOrdersPalletizingPoint'),
    shows: '2184',
  },

  '/frmExpeditionDocument/': { reach: expedition(121), shows: 'OC / 121' },
  '/frmExpeditionDocumentAddPale': { reach: expedition(121, at => at.openLinea(0)), shows: /460\d\d/ },
  '/frmExpeditionDocumentCompleteData': {
    reach: expedition(121, at => at.option('Editar orden')),
    shows: 'Transportes Bellver',
  },
  '/frmExpeditionDocumentNew': {
    // No slash here: the path of the list is itself the beginning of this page's path, unlike the
    // folders used elsewhere.
    reach: ({ app }) => app.open(`${EXPEDITIONS}DocumentNew`),
    // Nothing is handed over that a second opening could repeat, so the search for the number
    // plate is kept out of reach and can be done anew after each opening.
    begin: ({ app }) => searchField(app.screen, 'Matrícula').search('R7305BCD'),
    shows: 'Halles du Midi',
  },
  '/frmExpeditionNewNoSalesOrder': {
    reach: expedition(123, at => at.option('Añadir línea')),
    shows: 'Añadir líneas',
  },
  '/frmExpeditionEditLines': {
    reach: expedition(121, at => at.option('Añadir línea')),
    shows: 'Añadir líneas',
  },
  '/frmExpeditionSalesReceipt': {
    reach: expedition(120, at => at.button('Albaranes').click()),
    shows: 'AV / 8802',
  },
  '/frmExpeditionSalesReceiptData': {
    reach: expedition(120, async (at, { app }) => {
      // The delivery notes of the order come first, as in the sample above; one of them is then
      // tapped by its heading.
      await at.button('Albaranes').click()
      await app.screen.getByText('ALBARÁN AV / 8802').click()
    }),
    shows: 'Carcaixent',
  },
  '/frmExpeditionDocumentNoSales': { reach: expedition(123), shows: 'OC / 123' },
  '/frmExpeditionDocumentAddPaleNoSales': {
    reach: expedition(123, at => at.openLinea(0)),
    shows: 'Lane Late',
  },
  '/frmExpeditionDocumentNoSalesCompleteData': {
    reach: expedition(123, at => at.option('Editar orden')),
    shows: 'Frigoríficos del Xúquer',
  },

  '/frmInventoryRegularizationAndCount': { reach: scene => countPage(scene).open(), shows: 'EST-1 - ' },

  '/FrmCountBoxPerWorkerLines': {
    // Nothing is tapped after the search: finding the production line is what leads on to its
    // workers.
    async reach({ app }) {
      await app.open('/production/individualProduction/countBoxPerWorker/FrmCountBoxPerWorkerHome')
      await searchField(app.screen, 'Línea de producción').search('La Coma')
    },
    shows: 'Vicent Sanchis',
  },

  '/newWorkerRecord': { reach: scene => fillRecord(scene, '54008'), shows: 'Karim' },
  '/accessDeviceDetails': {
    async reach({ app }) {
      await app.open('/production/accessDevice/accessDeviceActivity')
      await app.screen.getByText('Terminal del comedor').click()
    },
    shows: 'Terminal del comedor',
  },
  '/workerRecords': {
    reach: withWorker('/presence/workerRecords/workerRecords', 'workerSelectedDefault', 54_001),
    shows: 'Carmen',
  },
  '/workerRecordsSearch': {
    reach: withWorker('/presence/workerRecords/workerRecordsSearch', 'worker', 54_001),
    shows: 'Carmen',
  },

  '/repairsInterventions': {
    reach: withWorker('/repairs/repairsInterventions', 'workerSelectedDefault', IRENE),
    shows: 'Irene',
  },
  '/repairParts/details': {
    // 5604 is the number that the page shows as R/5604, not an id such as the workPartId of the
    // next two samples.
    reach: ({ app }) => openDetails(app, 5604),
    shows: 'Parte de producción R/5604',
    leavesOnFailure: true,
  },
  '/repairParts/finishReport': {
    reach({ app, erp }) {
      // Set in the ERP's records before the page opens, so that the page finds the report in this
      // state from its first request on.
      parteOf(erp, 5603).estado = 'valorado'
      return app.open(`${REPAIRS}/finishReport`, { workPartId: 56_003 })
    },
    shows: 'Página 1 de',
  },
  '/repairParts/sign': {
    // Opens the same id as the sample above, but leaves the state of the report as the ERP has it.
    reach: ({ app }) => app.open(`${REPAIRS}/sign`, { workPartId: 56_003 }),
    shows: 'Página 1 de',
  },

  '/report-complete-params/': {
    async reach({ app }) {
      await app.open('/common/reports/frmReports')
      await app.screen.getByText('Solicitud de compras').click()
    },
    shows: 'Copias',
    contracts: true,
  },

  '/display-report/': {
    // The address depends on the scene's running ERP, and so can only be put together when reach
    // is called.
    reach: ({ app, erp }) => app.open('/display-report/', { pdf: `${erp.url}/files/adjuntos/ficha.pdf` }),
    shows: 'Página 1 de 1',
  },

  '/frmNewReturnablesMovements': { reach: scene => returnables(scene).open('Pedido 15'), shows: 'Pedido 15' },

  '/orderInquiry/': {
    async reach({ app }) {
      await app.open(SEARCH)
      // The name may stand on the page more than once, and Playwright refuses to click on several
      // matches; this takes the last.
      await app.screen.getByText('Comercial Albufera').last().click()
    },
    shows: 'ALB-310',
  },
  '/orderDetail/': { reach: salesOrder(), shows: 'Lane Late' },
  '/frmNewOrder': { reach: salesOrder(at => at.button('Editar la cabecera').click()), shows: 'ALB-310' },
  '/frmOrderCompleteProducto': {
    reach: salesOrder(at => at.onLine('Lane Late', 'Editar')),
    shows: 'Lane Late',
  },
  '/newMixtedOrderLine/': { reach: salesOrder(at => at.onLine('Pomelo', 'Editar')), shows: 'Pomelo' },
  '/frmNewTextOrderLine/': {
    reach: salesOrder(at => at.onLine('Descargar antes', 'Editar')),
    shows: 'Descargar antes',
  },
  '/frmSelectCompleteOrMixt/': {
    reach: salesOrder((_, { app }) => app.open('/frmSelectCompleteOrMixt/')),
    shows: 'Comercial Albufera',
  },
  '/frmOtherOrderInformation': {
    reach: salesOrder((_, { app }) => app.open('/frmOtherOrderInformation')),
    shows: 'Comercial Albufera',
  },

  '/frmManageShoppingLocationDetails': {
    async reach({ app }) {
      // The bar code stands for a location, and the shelf can be opened from the page at once.
      await app.open(PUT_AWAY, { barCode: '1000900520010' })
      await button(app.screen, 'Abrir Estantería A').click()
    },
    shows: 'Estantería A',
  },
  '/frmManageSalesLocationDetails': {
    async reach({ app }) {
      await app.open(PICKING, { barCode: '1001000032010' })
      // On the picking page the shelf is opened from the stock tab, so the tab has to be chosen
      // before its button can be tapped.
      await app.screen.getByRole('tab', { name: 'Existencias' }).click()
      await button(app.screen, 'Abrir Estantería A').click()
    },
    shows: 'Estantería A',
  },
}
