/*
 * Settles which sale the auction page works on and holds that sale's open listings. On mounting,
 * and again on a new day, `start` makes sure of the environment, then tries its own sale, then the
 * first usable one from today on, and at last leaves the choice to the clerk. A sale goes through
 * `chooseVenta`, which puts it into the environment before the listings are loaded, because that
 * call sends the environment along. The listing page is opened with the same list.
 */
import type { Venta } from '@tillora/common/entorno'
import type { ListinVenta } from '@tillora/common/sales/subasta'
import dayjs from 'dayjs'
import { onMounted, onScopeDispose, ref, shallowRef } from 'vue'
import { toastConnectionFailed, useErpCall } from '@/composables/useErpCall'
import { useNewDay } from '@/composables/useNewDay'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { usePage } from '@/js/common/pageStack'
import { t } from '@/js/i18n'
import { asListOrNone } from '@/js/services/asListOrNone'
import { callFetchOpenSalesListing } from '@/js/services/auctions/listings'
import { callGetUserEnvironment } from '@/js/services/shell/signIn'
import { useAppConfigStore } from '@/js/stores/appConfig'
import { entorno } from '@/js/stores/entorno'
import { findVentas } from '../auctionLookups'
import { AUCTION_PATHS } from '../auctionPaths'
import { isVentaUsable } from '../rules/bloqueos'
import { forgetVenta, keepVenta, mayOpenListin, takeVenta } from './venta'

/**
 * Checked in this order, and just the first one lacking is told.
 */
const NEEDED = [
  ['Vendedor', 'alhondiga.auctions.info.noVendorObtained'],
  ['CentroSubasta', 'alhondiga.auctions.info.noAuctionSiteObtained'],
  ['Almacen', 'alhondiga.auctions.info.noStoreObtained'],
] as const

/** Finds the sale to work on, and shows its open listings. */
export function useVenta(loadUserEnviroment: boolean, openVentas: () => unknown) {
  const { stack } = usePage()
  const store = useAppConfigStore()
  const erp = useErpCall()
  /** Prices as the ERP sends them. Undefined while they are not known. */
  const listListines = shallowRef<ListinVenta[]>()
  const hasFailed = ref(false)
  /** No sale could be found: the clerk has to choose. */
  const isUndecided = ref(false)
  // Set on disposal and by `goHome`, so a `start` that ends late neither navigates away from
  // another page nor goes home twice.
  let isLeft = false
  onScopeDispose(() => (isLeft = true))

  function goHome() {
    if (!isLeft) void stack.returnTo('/')
    isLeft = true
  }

  async function reloadEntorno() {
    const loaded = await erp.read(callGetUserEnvironment, {
      preloader: t('login.info.loadingUserEnvironment'),
      tellFailure: () => BkNotification.Failure(t('login.info.errorLoadingUserEnvironment')),
    })
    // Has to come before the assignment: the watcher of `keepVenta` runs synchronously and would
    // put the former sale back over the one just loaded.
    forgetVenta()
    if (loaded) store.userEnviroment = loaded
    return !!loaded
  }

  // Without any environment the answer is false too, but no message is shown. An Id of 0 counts as
  // lacking.
  function isEntornoFit() {
    const lacking = NEEDED.find(([field]) => !entorno()?.[field]?.Id)
    if (lacking && entorno()) BkNotification.Failure(t(lacking[1]))
    return !lacking
  }

  /** The ERP may refuse when there are none. */
  const callOpenListines = () => asListOrNone(callFetchOpenSalesListing(store.userEnviroment!))

  // The result replaces the list even when it is undefined, so after a failed load the listings
  // count as not known.
  async function loadListines() {
    hasFailed.value = false
    listListines.value = await erp.read(callOpenListines, {
      preloader: t('alhondiga.auctions.info.loadingListins'),
      tellFailure: () => (hasFailed.value = true),
    })
    return listListines.value
  }

  /** For one that is not found here: another tablet may have opened it. */
  async function lookAgain() {
    const open = await erp.read(callOpenListines, { background: true })
    // Unlike in `loadListines`, a look that brings nothing leaves the shown list as it was.
    if (open) listListines.value = open
  }

  function chooseVenta(venta: Venta) {
    takeVenta(venta)
    return loadListines()
  }

  async function start(isEntornoOld: boolean) {
    // The reload goes first, so that the fitness of the fresh environment is judged and not that
    // of the old one.
    if ((isEntornoOld && !(await reloadEntorno())) || !isEntornoFit()) return goHome()
    const venta = entorno()?.Venta
    if (venta && isVentaUsable(venta)) return chooseVenta(venta)

    const ventas = await erp.read(findVentas, {
      preloader: t('alhondiga.auctions.labels.salesSearch'),
      tellFailure: toastConnectionFailed,
    })
    // Compared by day: a sale dated this morning still counts in the evening, yesterday's does
    // not. When the search fails, `ventas` is undefined and the clerk chooses.
    const coming = ventas?.find(venta => isVentaUsable(venta) && !dayjs(venta.Fecha).isBefore(dayjs(), 'day'))
    if (coming) return chooseVenta(coming)
    isUndecided.value = true
    return openVentas()
  }
  // Called during setup, so that its watcher belongs to the page and ends with it, and is in place
  // before `start` loads anything.
  keepVenta()
  onMounted(() => start(loadUserEnviroment))
  useNewDay(() => start(true)) // A new day has another sale.

  // An empty list is known and is not loaded again; only undefined leads to a load.
  const knownListines = async () => listListines.value ?? (await loadListines())

  async function changeVenta() {
    // A usable sale is left only when it is known to have no open listing. A failed load gives
    // undefined, which is not 0, so the sale stays.
    const isFree = !isVentaUsable(entorno()?.Venta) || (await knownListines())?.length === 0
    if (isFree) await openVentas()
  }

  async function openNewListin() {
    if (!entorno()?.Venta) return BkNotification.Failure(t('alhondiga.auctions.info.noSaleSelected'))
    const known = await knownListines()
    // Counting again goes through `loadListines`, so the list handed to the page below is the one
    // that was counted last.
    if (known && (await mayOpenListin(known.length, async () => (await loadListines())?.length)))
      await stack.open(AUCTION_PATHS.listin, { listOpenListing: listListines.value })
  }

  const editListin = (editableListing: ListinVenta) =>
    stack.open(AUCTION_PATHS.listin, { listOpenListing: listListines.value, editableListing })

  return {
    listListines,
    hasFailed,
    isUndecided,
    loadListines,
    lookAgain,
    chooseVenta,
    changeVenta,
    openNewListin,
    editListin,
    goHome,
  }
}
