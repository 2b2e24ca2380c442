/*
 * Takes listings out of the open list, by deleting one or by closing a chosen group. Both ways run
 * as one ERP operation that asks the user, writes, and gives a truthy result only on success. Then
 * the ids leave the shared list, the list is loaded again, and the page moves on if the listing on
 * screen was among them.
 */
import { findRecord } from '@tillora/common/entidad'
import type { ListinVenta } from '@tillora/common/sales/subasta'
import { toastRefusal } from '@/composables/useErpCall'
import { confirm } from '@/js/common/feedback/confirm'
import { t } from '@/js/i18n'
import { callDeleteSalesListing } from '@/js/services/auctions/listings'
import { joinNames } from '@/js/utils/joinNames'
import { numberOf } from '../rules/lineas'
import {
  buyerText,
  contentOf,
  ListClosureTypes,
  listinesToClose,
  nameOf,
  type ListClosureType,
} from '../rules/listin'
import { ventaName } from '../venta/venta'
import { changeEstado } from './listinChecks'
import type { Listines } from './useListines'
import type { ListinNotice } from './useListinNotice'

const NO_LINES_MS = 2500

const QUESTIONS = {
  [ListClosureTypes.Current]: 'alhondiga.auctions.info.batchOperations.confirmCloseListin.actualListin',
  [ListClosureTypes.Customer]: 'alhondiga.auctions.info.batchOperations.confirmCloseListin.allClientListins',
  [ListClosureTypes.Article]: 'alhondiga.auctions.info.batchOperations.confirmCloseListin.allArticleListins',
  [ListClosureTypes.All]: 'alhondiga.auctions.info.batchOperations.confirmCloseListin.allListins',
}

/**
 * Functions rather than texts, because the listing is looked up anew whenever its name is needed.
 */
const ABOUT: Record<ListClosureType, (shown: ListinVenta) => string> = {
  [ListClosureTypes.Current]: nameOf,
  [ListClosureTypes.Customer]: buyerText,
  [ListClosureTypes.Article]: ({ Articulo }) => Articulo.Nombre,
  [ListClosureTypes.All]: ventaName,
}

/**
 * What the page lends to this code, since moving to another listing or emptying the entry also
 * touches its tabs and focus.
 */
interface Page {
  notice: ListinNotice
  /** The first open listing, or else the sale's page. */
  showFirst: () => unknown
  clearEntry: () => void
}

/** Deleting and closing listings. Each is called in its turn of the queue. */
export function useListinEnd(listines: Listines, { notice, showFirst, clearEntry }: Page) {
  const { erp, list, position, remove, reload, reloadQuietly, readOpen, placeOf } = listines

  /** The listings leave the list before the reload, which may fail: a later save would open them again. */
  async function goOnWithout(ids: number[]) {
    remove(ids)
    await reload({
      preloader: t('alhondiga.auctions.info.updatingListines'),
      // The ERP may refuse an empty list, and the sale's page loads it anew.
      tellFailure: list.value.length ? undefined : () => {},
    })
    // The position is negative once the listing on screen is no longer in the list. Waiting for
    // the move keeps the turn of the queue until the page has settled.
    if (position.value < 0) await showFirst()
  }

  /** After no reply. */
  const areGone = (ids: number[]) => async () =>
    (await reloadQuietly()) ? !list.value.some(({ Id }) => ids.includes(Id)) : undefined

  // With null there is only an entry that was never stored, so a yes just clears it and no ERP
  // call is made.
  async function deleteListing(listin: ListinVenta | null) {
    const askToDelete = () =>
      confirm({
        title: joinNames(t('alhondiga.auctions.info.deleteListin'), listin && nameOf(listin)),
        text: t('alhondiga.auctions.info.confirmDeleteListin'),
        ok: t('common.continue'),
        onSheet: true,
      })
    if (!listin) return (await askToDelete()) && clearEntry()

    const isDeleted = await erp.operation(
      async steps => {
        // The order matters: first the user's yes, then a fresh read compared with what the screen
        // shows, and only then the write. Each early return leaves `isDeleted` falsy, so the
        // listing stays in the list.
        if (!(await steps.ask(askToDelete))) return
        const read = () => readOpen(steps, listin)
        if (!(await steps.onNow({ read, shown: listin, judgedBy: contentOf }))) return
        return steps.writeAction(() => callDeleteSalesListing(listin.Id), {
          preloader: t('alhondiga.auctions.info.deletingListin'),
          onRefused: toastRefusal,
          look: areGone([listin.Id]),
        })
      },
      { what: `${t('alhondiga.auctions.info.deleteListin')} ${numberOf(listin)}`, subject: placeOf(listin) },
    )
    if (isDeleted) await goOnWithout([listin.Id])
  }

  /** Also those that another tablet has made or sold into since. */
  async function closeListings(tapped: ListinVenta, choice: ListClosureType, onCancel: () => void) {
    // A reload may put new records in the list, so the tapped listing is found again by identity.
    // If it has gone from there, the tapped copy still serves for names and for the choice.
    const tappedNow = () => findRecord(list.value, tapped) ?? tapped
    // Worked out at each call, never stored, so that it follows the list as reloaded.
    const toClose = () => listinesToClose(choice, tappedNow(), list.value)
    const about = () => ABOUT[choice](tappedNow())
    const askToClose = () =>
      confirm({
        title: joinNames(
          t('alhondiga.auctions.info.batchOperations.confirmCloseListin.confirmationTitle'),
          about(),
        ),
        text: t(QUESTIONS[choice]),
        ok: t('common.continue'),
        onSheet: true,
        onCancel,
      })
    const closed = await erp.operation(
      async steps => {
        // The choice must rest on the current list, so a failed reload ends the operation before
        // anything is asked.
        if (!(await reload({ preloader: t('alhondiga.auctions.info.updatingListines') }, steps))) return
        // Only the tapped listing is tested, and missing lines count as none. The notice returns
        // nothing, so `closed` stays falsy and no listing is removed.
        if (!tappedNow().Lineas?.length)
          return notice.tell(
            'ERROR',
            t('common.error'),
            t('alhondiga.auctions.info.batchOperations.confirmCloseListin.validationLinesError'),
            NO_LINES_MS,
          )
        if (!(await steps.ask(askToClose))) return
        // Taken after the answer, and used for the write, for the look after a missing reply and
        // for the removal, so that all three speak of the same listings.
        const ids = toClose().map(({ Id }) => Id)
        // Gives the ids when the change went through, or when there was nothing left to close. An
        // empty array is truthy, so `goOnWithout` still runs then and brings the page up to date.
        // After no reply, `areGone` takes absence from a reloaded list as success, and a failed
        // reload as undecided.
        return (!ids.length || (await changeEstado(steps, ids, 1, areGone(ids)))) && ids
      },
      {
        what: joinNames(t('alhondiga.auctions.labels.batchOperations.options.closePrint'), about()),
        subject: toClose().map(placeOf),
      },
    )
    if (closed) await goOnWithout(closed)
  }

  return { deleteListing, closeListings }
}
