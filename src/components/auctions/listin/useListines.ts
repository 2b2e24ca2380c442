import { findRecord, type ConId } from '@tillora/common/entidad'
import type { ListinVenta, ListinVentaLineaCustom } from '@tillora/common/sales/subasta'
import { computed, shallowReactive, shallowRef } from 'vue'
import { newEntry, useErpCall, type ErpCall, type ReadOptions } from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { t } from '@/js/i18n'
import { callFetchOpenSalesListing } from '@/js/services/auctions/listings'
import { useAppConfigStore } from '@/js/stores/appConfig'
import { entorno } from '@/js/stores/entorno'
import { headOf, mergeHead, sortByArticleAndPrice, type Head } from '../rules/listin'
import { inHundredths } from '../rules/precios'

export type Listines = ReturnType<typeof useListines>

/** The sale's open listings as the ERP has them, and the one on screen. Prices are in hundredths. */
export function useListines(open: ListinVenta[]) {
  const list = shallowRef(sortByArticleAndPrice(open))
  /** As last stored; null while a new one is entered. */
  const shown = shallowRef<ListinVenta | null>(null)
  /** The general tab's values, saved or not. */
  const head = shallowReactive(headOf(null))
  /** A batch read for a new listing, which is saved together with it. */
  const firstRow = shallowRef<ListinVentaLineaCustom>()
  /** The key of what the general tab has, stored or not. */
  let entry = newEntry()

  const place = () => `venta:${entorno()?.Venta?.Id}` as const
  const erp: ErpCall = useErpCall({
    subject: place,
    reload: () => reloadQuietly(),
  })

  function show(listin: ListinVenta | null) {
    entry = newEntry()
    shown.value = listin
    firstRow.value = undefined
    Object.assign(head, headOf(listin))
  }

  const remove = (ids: number[]) => void (list.value = list.value.filter(({ Id }) => !ids.includes(Id)))

  /** Shows the stored head, but keeps what the clerk has changed since `sent` for the next save. */
  const settleHead = (stored: ListinVenta, sent: Head) =>
    void Object.assign(head, mergeHead(head, sent, headOf(stored)))

  async function reload(options: ReadOptions, { read }: Pick<ErpCall, 'read'> = erp) {
    const { userEnviroment } = useAppConfigStore()
    const loaded = userEnviroment && (await read(() => callFetchOpenSalesListing(userEnviroment), options))
    if (!loaded) return false
    list.value = sortByArticleAndPrice(loaded.map(inHundredths))
    const stored = findRecord(list.value, shown.value)
    if (stored) {
      settleHead(stored, headOf(shown.value))
      shown.value = stored
    }
    return true
  }

  /** After a failure that has been told. */
  const reloadQuietly = () => reload({ background: true })

  /** An open listing as it is now. Undefined, and told, when it is open no more. */
  async function readOpen(steps: Pick<ErpCall, 'read'>, listin: ConId) {
    if (!(await reload({ preloader: false }, steps))) return
    const open = findRecord(list.value, listin)
    if (!open) BkNotification.Failure(t('alhondiga.auctions.info.listinNotOpen'))
    return open ?? undefined
  }

  const position = computed(() => list.value.findIndex(({ Id }) => Id === shown.value?.Id))

  return {
    erp,
    list,
    shown,
    head,
    firstRow,
    position,
    show,
    remove,
    settleHead,
    reload,
    reloadQuietly,
    readOpen,
    entry: () => entry,
    /** Where the writes of one listing, or of a new one, take turns. */
    placeOf: (listin?: ListinVenta) => `${place()}/${listin?.Id ?? 'new'}` as const,
  }
}
