import { sameRecord } from '@tillora/common/entidad'
import type {
  ArticuloSubasta,
  CausaSinVender,
  ClienteSubasta,
  Corredor,
  ListinVenta,
} from '@tillora/common/sales/subasta'
import { computed, shallowRef, watch } from 'vue'
import { refuseReading } from '@/components/common/reading/refuseReading'
import { toastConnectionFailed } from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { t } from '@/js/i18n'
import { callGetSalesListingAuthorized } from '@/js/services/auctions/listings'
import { callPreciosVenta } from '@/js/services/auctions/lookups'
import { entorno } from '@/js/stores/entorno'
import { joinNames } from '@/js/utils/joinNames'
import {
  findArticulos,
  findClientes,
  findCorredores,
  findPartidas,
  hasToCheckAuthorized,
} from '../auctionLookups'
import type { Listines } from '../listin/useListines'
import type { ListinNotice } from '../listin/useListinNotice'
import type { ListinQueue } from '../listin/useListinQueue'
import { readRow } from '../rules/lineas'
import { FIELD_NAMES, headOf, missingFields } from '../rules/listin'
import { startPrecio, toHundredths } from '../rules/precios'

const FOCUS_ORDER = ['Article', 'Client', 'Price', 'Broker'] as const

export type HeadField = (typeof FOCUS_ORDER)[number]
export type FocusField = (field: HeadField) => unknown

const UNSEEN = { preloader: false, tellFailure: toastConnectionFailed } as const

/** The article often stands there from the last listing: all looks right, and the batch would be missing. */
const tellUnread = (barcode: string, key: string) => () => refuseReading(barcode, t(key))

const tellUnavailable = (barcode: string, article?: ArticuloSubasta) =>
  BkNotification.Alert(
    joinNames(
      barcode,
      article?.Nombre,
      t('alhondiga.auctions.info.generalOperations.articleByBarcodeNoAvailable'),
    ),
  )

/** The general tab's choices. Each shows at once; what follows from it is looked up in its turn, before the save. */
export function useListinHead(
  listines: Listines,
  queue: ListinQueue,
  notice: ListinNotice,
  focus: FocusField,
) {
  const { erp, list, shown, head, firstRow } = listines
  const { inTurn, report, reportSoon } = queue
  /** The sale's prices for the article, in the ERP's order. */
  const ladder = shallowRef<number[]>([])
  /** The price that came with the article, until the clerk sets one. */
  let proposed = 0
  /** After a reattachment its price stays with this article, and only another one is priced anew. */
  let keptFor: ArticuloSubasta | null = null
  /** The field that the app has filled in to go with the other one: they are cleared together. */
  let along: 'Client' | 'Broker' | null = 'Broker'
  watch(
    () => shown.value?.Id,
    () => (along = 'Broker'),
  )

  const missing = computed(() => missingFields(head, hasToCheckAuthorized()))
  const missingText = computed(() => {
    const text = missing.value.map(field => t(FIELD_NAMES[field])).join(', ')
    return text && t('commercialization.common.needToFillFields', { text })
  })

  const moveFocus = (field?: HeadField) => void (field && !shown.value && focus(field))
  const focusMissing = () => moveFocus(FOCUS_ORDER.find(field => missing.value.includes(field)))

  async function loadLadder() {
    const { Article } = head
    ladder.value = []
    if (!Article) return
    const steps = await erp.read(() => callPreciosVenta(entorno()?.Venta?.Id, Article.Id), {
      ...UNSEEN,
      stillWanted: () => sameRecord(head.Article, Article),
    })
    if (steps) ladder.value = steps.map(({ PrecioFunc }) => toHundredths(PrecioFunc))
  }

  /** For a new listing. The batch of `barcode` becomes its first line. Gives what follows, for its turn of the queue. */
  function takeArticle(chosen: ArticuloSubasta | null, barcode = '', price?: number) {
    const article = notice.checkBlocks(chosen) ? null : chosen
    if (barcode || !sameRecord(article, head.Article)) firstRow.value = undefined
    const isKept = !!keptFor && (!article || sameRecord(article, keptFor))
    const typed = head.Price === proposed && !isKept ? 0 : head.Price
    Object.assign(head, { Article: article, Price: price ?? typed })
    if (price !== undefined) [proposed, keptFor] = [price, article]
    else if (!isKept) keptFor = null
    if (article) moveFocus('Client')

    const isStillEntered = () => !shown.value && sameRecord(head.Article, article)
    return async () => {
      await loadLadder()
      if (!article) return
      const open = list.value.filter(({ Articulo }) => Articulo.Id === article.Id).map(({ Precio }) => Precio)
      if (isStillEntered() && price === undefined && !head.Price && !head.Cause)
        head.Price = proposed = startPrecio(ladder.value, open)

      const partidas = barcode
        ? await erp.read(() => findPartidas(article.Id, barcode), {
            preloader: false,
            tellFailure: tellUnread(barcode, 'alhondiga.auctions.info.batchOperations.batchLoadedError'),
          })
        : []
      if (!isStillEntered()) return
      if (partidas?.[0]) firstRow.value = readRow(partidas[0])
      else if (partidas && barcode) tellUnavailable(barcode, article)
    }
  }

  const chooseArticle = (...choice: Parameters<typeof takeArticle>) => void inTurn(takeArticle(...choice))

  const readArticle = (barcode: string) => inTurn(() => takeBarcode(barcode), barcode)

  async function takeBarcode(barcode: string) {
    // Whoever goes on to the next lot without saving this one must not lose it.
    if (firstRow.value) return refuseReading(barcode, t('alhondiga.auctions.info.openBatchesOrClearArticle'))
    const before = head.Article
    const found = await erp.read(() => findArticulos(`cb:${barcode}`), {
      preloader: t('alhondiga.auctions.info.generalOperations.articleByBarcode'),
      tellFailure: tellUnread(barcode, 'alhondiga.auctions.info.generalOperations.articleByBarcodeError'),
      stillWanted: () => !shown.value,
    })
    if (found?.[0]) await takeArticle(found[0], barcode)()
    else if (found) {
      tellUnavailable(barcode)
      // It is the last lot's. One that a search has brought meanwhile stays.
      if (sameRecord(head.Article, before)) await takeArticle(null)()
    }
  }

  /** A new listing of the same article; with `barcode`, even an empty one, also at the same price or for the same cause. */
  function startFrom(listin: ListinVenta, barcode?: string) {
    const { Article, Price, Cause } = headOf(listin)
    if (barcode === undefined) return chooseArticle(Article)
    head.Cause = Cause
    chooseArticle(Article, barcode, Price)
  }

  async function loadAuthorized(broker: Corredor) {
    if (!hasToCheckAuthorized()) return
    const persons = await erp.read(() => callGetSalesListingAuthorized(broker.Id), UNSEEN)
    if (sameRecord(head.Broker, broker)) head.Authorized = persons?.[0] ?? null
  }

  /** Where a broker is needed, customer and broker go together. */
  function drop(field: 'Client' | 'Broker') {
    const other = field === 'Client' ? 'Broker' : 'Client'
    head[field] = null
    if (hasToCheckAuthorized() || along === other) head[other] = null
    if (!head.Broker) head.Authorized = null
    report()
  }

  function chooseClient(client: ClienteSubasta | null) {
    if (!client || notice.checkBlocks(client)) return drop('Client')
    head.Client = client
    if (along === 'Client') along = null
    moveFocus('Price')
    void inTurn(async () => {
      const [only, other] = (await erp.read(() => findCorredores('', client.Id), UNSEEN)) ?? []
      if (!only || other || head.Broker || !sameRecord(head.Client, client)) return
      head.Broker = only
      along = 'Broker'
      await loadAuthorized(only)
    })
    report()
  }

  function chooseBroker(broker: Corredor | null) {
    if (!broker) return drop('Broker')
    Object.assign(head, { Broker: broker, Authorized: null })
    if (along === 'Broker') along = null
    if (!head.Article) moveFocus('Article')
    void inTurn(async () => {
      const [only, other] = (await erp.read(() => findClientes('', broker.Id), UNSEEN)) ?? []
      if (only && !other && !head.Client && sameRecord(head.Broker, broker) && !notice.checkBlocks(only)) {
        head.Client = only
        along = 'Client'
      }
      await loadAuthorized(broker)
    })
    report()
  }

  function chooseCause(Cause: CausaSinVender | null) {
    Object.assign(head, { Cause }, Cause && { Client: null, Broker: null, Authorized: null, Price: 0 })
    report()
  }

  function setPrice(price: number) {
    head.Price = price
    proposed = 0
    reportSoon()
  }

  const setCut = (cut: string) => void (head.Cut = cut)

  return {
    ladder,
    missingText,
    focusMissing,
    loadLadder,
    startFrom,
    chooseArticle,
    readArticle,
    chooseClient,
    chooseBroker,
    chooseCause,
    setPrice,
    setCut,
    reportSoon,
  }
}
