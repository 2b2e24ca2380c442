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
  titleOf,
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

const ABOUT: Record<ListClosureType, (shown: ListinVenta) => string> = {
  [ListClosureTypes.Current]: nameOf,
  [ListClosureTypes.Customer]: buyerText,
  [ListClosureTypes.Article]: ({ Articulo }) => Articulo.Nombre,
  [ListClosureTypes.All]: ventaName,
}

interface Page {
  notice: ListinNotice
  /** The first open listing, or else the sale's page. */
  showFirst: () => unknown
  clearEntry: () => void
}

/** Deleting and closing listings. Each is called in its turn of the queue. */
export function useListinEnd(listines: Listines, { notice, showFirst, clearEntry }: Page) {
  const { erp, list, shown, remove, reload, reloadQuietly, readOpen, placeOf } = listines

  /** The listings leave the list before the reload, which may fail: a later save would open them again. */
  async function goOnWithout(ids: number[]) {
    remove(ids)
    await reload({ preloader: t('alhondiga.auctions.info.updatingListines') })
    await showFirst()
  }

  /** After no reply. */
  const areGone = (ids: number[]) => async () =>
    (await reloadQuietly()) ? !list.value.some(({ Id }) => ids.includes(Id)) : undefined

  async function deleteListing() {
    const listin = shown.value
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

  async function closeListings(choice: ListClosureType, onCancel: () => void) {
    const current = shown.value
    if (!current?.Lineas?.length)
      return notice.tell(
        'ERROR',
        t('common.error'),
        t('alhondiga.auctions.info.batchOperations.confirmCloseListin.validationLinesError'),
        NO_LINES_MS,
      )

    const closing = listinesToClose(choice, current, list.value)
    const ids = closing.map(({ Id }) => Id)
    const askToClose = () =>
      confirm({
        title: joinNames(
          t('alhondiga.auctions.info.batchOperations.confirmCloseListin.confirmationTitle'),
          ABOUT[choice](current),
        ),
        text: t(QUESTIONS[choice]),
        ok: t('common.continue'),
        onSheet: true,
        onCancel,
      })
    // The preloader covers the buttons: a tap on «Nuevo listín» would be lost, and the next label read into the first open listing.
    const preloader = t('alhondiga.auctions.info.changingState')
    const isClosed = await erp.operation(
      async steps => {
        if (!(await steps.ask(askToClose))) return
        const now = await steps.onNow({
          read: async () => ((await reload({ preloader }, steps)) ? list.value : undefined),
          shown: closing,
          // One that is closed already may be closed again. One made since on another tablet would stay open unseen.
          judgedBy: open =>
            Object.fromEntries(
              [...closing, ...listinesToClose(choice, current, open)].map(listin => [
                titleOf(listin),
                Object.values(contentOf(findRecord(open, listin) ?? listin))
                  .filter(Boolean)
                  .join(' · '),
              ]),
            ),
        })
        return now && changeEstado(steps, ids, 1, areGone(ids))
      },
      {
        what: `${t('alhondiga.auctions.labels.batchOperations.options.closePrint')} ${closing.map(numberOf).join(', ')}`,
        subject: closing.map(placeOf),
      },
    )
    if (isClosed) await goOnWithout(ids)
  }

  return { deleteListing, closeListings }
}
