import { toastRefusal } from '@/composables/useErpCall'
import { t } from '@/js/i18n'
import { callDeleteSalesListing } from '@/js/services/auctions/listings'
import { idsToClose, ListClosureTypes, type ListClosureType } from '../rules/listin'
import { changeEstado, type Ask } from './listinChecks'
import type { Listines } from './useListines'
import type { ListinNotice } from './useListinNotice'

const NO_LINES_MS = 2500

const QUESTIONS = {
  [ListClosureTypes.Current]: 'alhondiga.auctions.info.batchOperations.confirmCloseListin.actualListin',
  [ListClosureTypes.Customer]: 'alhondiga.auctions.info.batchOperations.confirmCloseListin.allClientListins',
  [ListClosureTypes.Article]: 'alhondiga.auctions.info.batchOperations.confirmCloseListin.allArticleListins',
  [ListClosureTypes.All]: 'alhondiga.auctions.info.batchOperations.confirmCloseListin.allListins',
}

interface Page {
  ask: Ask
  notice: ListinNotice
  /** The first open listing, or else the sale's page. */
  showFirst: () => unknown
  clearEntry: () => void
}

/** Deleting and closing listings. Each is called in its turn of the queue. */
export function useListinEnd(listines: Listines, { ask, notice, showFirst, clearEntry }: Page) {
  const { erp, list, shown, position, remove, reload, reloadQuietly } = listines

  /** They leave the list before the reload, which may fail: a later save would open them again. */
  async function goOnWithout(ids: number[]) {
    remove(ids)
    await reload({ preloader: t('alhondiga.auctions.info.updatingListines') })
    await showFirst()
  }

  /** The ERP may have done it all the same. */
  const goOnAfterFailure = () => position.value < 0 && showFirst()

  async function deleteListing() {
    if (
      !(await ask(
        t('alhondiga.auctions.info.deleteListin'),
        t('alhondiga.auctions.info.confirmDeleteListin'),
      ))
    )
      return
    if (!shown.value) return clearEntry()
    const { Id } = shown.value
    const isDeleted = await erp.writeAction(() => callDeleteSalesListing(Id), {
      preloader: t('alhondiga.auctions.info.deletingListin'),
      onRefused: toastRefusal,
    })
    await (isDeleted ? goOnWithout([Id]) : goOnAfterFailure())
  }

  async function closeListings(choice: ListClosureType, onCancel: () => void) {
    if (!shown.value?.Lineas?.length)
      return notice.tell(
        'ERROR',
        t('common.error'),
        t('alhondiga.auctions.info.batchOperations.confirmCloseListin.validationLinesError'),
        NO_LINES_MS,
      )

    const ids = idsToClose(choice, shown.value, list.value)
    if (
      !(await ask(
        t('alhondiga.auctions.info.batchOperations.confirmCloseListin.confirmationTitle'),
        t(QUESTIONS[choice]),
        onCancel,
      ))
    )
      return
    if (!ids.length || (await erp.operation(steps => changeEstado(steps, ids, 1)))) return goOnWithout(ids)
    await reloadQuietly()
    await goOnAfterFailure()
  }

  return { deleteListing, closeListings }
}
