import type { Venta } from '@tillora/common/entorno'
import { findRecord, sameRecord } from '@tillora/common/entidad'
import type { ListinVenta } from '@tillora/common/sales/subasta'
import { nextTick, onMounted, ref, shallowRef, watch } from 'vue'
import { refuseReading } from '@/components/common/reading/refuseReading'
import { confirmLeaving } from '@/composables/confirmLeaving'
import { unansweredWrites, tellStillWaiting } from '@/composables/useErpCall'
import { useNewDay } from '@/composables/useNewDay'
import { isUserOccupied } from '@/composables/usePolling'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { usePage } from '@/js/common/pageStack'
import { t } from '@/js/i18n'
import { AUCTION_PATHS } from '../auctionPaths'
import { usePartidasDeListin } from '../batchData/usePartidasDeListin'
import { useListinHead, type FocusField } from '../generalData/useListinHead'
import { barcodeOf } from '../rules/lineas'
import { titleOf, type ListClosureType } from '../rules/listin'
import { inHundredths } from '../rules/precios'
import { mayOpenListin, takeVenta } from '../venta/venta'
import { tellOtherBuyer } from './listinChecks'
import { useListinEnd } from './useListinEnd'
import { useListines } from './useListines'
import { useListinNotice } from './useListinNotice'
import { useListinQueue } from './useListinQueue'
import { useListinSave } from './useListinSave'
import { useNewListin } from './useNewListin'

export interface ListinOperationsProps {
  /** Prices as the ERP sends them, or with `saveOrderLinea` in hundredths. */
  listOpenListing?: ListinVenta[]
  editableListing?: ListinVenta
  /** Back from the order lines: the listing is saved with the line that it carries. */
  saveOrderLinea?: boolean
}

export type ListinTab = 'general' | 'batches'

/** The listing page: which listing and tab it shows, and every way from one to another. */
export function useListinOperations(
  props: ListinOperationsProps,
  focus: FocusField,
  /** Whether nothing stands in a field that would be left behind. */
  isAllTaken: () => boolean,
) {
  const { listOpenListing = [], editableListing, saveOrderLinea } = props
  const { stack } = usePage()
  const listines = useListines(saveOrderLinea ? listOpenListing : listOpenListing.map(inHundredths))
  const { erp, list, shown, head, firstRow, position, show, placeOf } = listines
  const tab = ref<ListinTab>('general')
  const isCounting = ref(false)
  /** Closed or deleted. The listing that has come up since takes nothing until it is tapped: the next label is not its own. */
  const ended = shallowRef<ListinVenta | null>(null)

  const notice = useListinNotice()
  const { saveHead, saveChange, isHeadUnsaved, isSaving } = useListinSave(listines, goBack)
  const saveEntry = useNewListin(listines, goBack, clearEntry)
  const queue = useListinQueue(erp.busy, saveHead)
  const { afterSaves } = queue
  const general = useListinHead(listines, queue, notice, focus)
  const partidas = usePartidasDeListin(listines, queue, { notice, saveChange })
  const end = useListinEnd(listines, { notice, showFirst, clearEntry })

  let isGone = false
  async function goBack(loadUserEnviroment = false) {
    if (isGone) return
    isGone = true
    await stack.returnTo(AUCTION_PATHS.venta, { loadUserEnviroment }).catch(() => (isGone = false))
  }

  function select(listin: ListinVenta) {
    ended.value = null
    show(listin)
    if (!notice.checkBlocks(listin.Articulo)) notice.checkBlocks(listin.Cliente)
  }

  function showFirst() {
    const before = shown.value
    if (!list.value[0]) return goBack()
    select(list.value[0])
    ended.value = before
  }

  const goOnWithShown = () => void (ended.value = null)

  function clearEntry() {
    tab.value = 'general'
    show(null)
    void general.loadLadder()
    general.focusMissing()
  }

  /** What could not be saved, or goods of what is no listing yet. */
  const hasEntry = () => (shown.value ? isHeadUnsaved() : !!firstRow.value)

  const isEntrySent = () =>
    unansweredWrites('listin', placeOf()).some(({ entries }) => entries?.includes(listines.entry()))

  const mayDropEntry = async () =>
    !hasEntry() ||
    confirmLeaving(isEntrySent(), {
      title: t('alhondiga.auctions.info.dropEntry.title'),
      text: t('alhondiga.auctions.info.dropEntry.text'),
      ok: t('common.continue'),
      onSheet: true,
    })

  /** Otherwise the listing would be left, closed or its rest sold with other packages or batches than the screen shows. */
  function isCountConfirmed() {
    if (isCounting.value) BkNotification.Failure(t('alhondiga.auctions.info.countNotConfirmed'))
    return !isCounting.value && (tab.value !== 'batches' || isAllTaken())
  }

  const mayLeave = async () => isCountConfirmed() && (await mayDropEntry())

  /** For the listing on screen, as it is by then: a step to another one may come first. */
  function afterSavesOfShown(work: (listin: ListinVenta | null) => unknown) {
    const seen = shown.value
    return afterSaves(() => work(findRecord(list.value, seen) ?? seen))
  }

  /** `target` is asked after the saves, which may reorder the list. */
  const moveTo = (target: (list: ListinVenta[], position: number) => ListinVenta | null | undefined) =>
    afterSaves(
      async () => {
        if (!(await mayLeave())) return queue.dropMoves()
        const listin = target(list.value, position.value)
        if (listin) select(listin)
      },
      { isStep: true },
    )

  async function showTab(wanted: ListinTab) {
    goOnWithShown()
    if (wanted === tab.value || !isCountConfirmed()) return
    if (!shown.value && general.missingText.value) {
      BkNotification.Failure(general.missingText.value)
      return general.focusMissing()
    }
    if (!shown.value) {
      await saveEntry()
      await saveHead() // An earlier try may be stored, with other values than those entered since.
    }
    if (!shown.value || !(await mayDropEntry())) return
    const read = firstRow.value?.Partida // Of an entry that has given way to an open listing.
    show(shown.value) // What could not be saved gives way to what is stored.
    tab.value = wanted
    if (read) void partidas.readAgain(read)
  }

  /** A reattachment sells the rest of the batch last cut down, at the same price. */
  const startListin = (isReattachment: boolean) =>
    afterSavesOfShown(async listin => {
      const from = ended.value ?? listin
      if (!from || !isCountConfirmed()) return
      const preloader = t('alhondiga.auctions.info.updatingListines')
      const countAgain = async () => ((await listines.reload({ preloader })) ? list.value.length : undefined)
      if (!(await mayOpenListin(list.value.length, countAgain))) return
      tab.value = 'general'
      goOnWithShown()
      show(null)
      await nextTick()
      general.startFrom(from, isReattachment ? partidas.takeLastModifiedBatch(from) : undefined)
    })

  /** The first label often comes before the listing is saved and its batches are open. */
  const readSoon = (codigo: string) =>
    queue.inTurn(() => {
      if (ended.value) refuseReading(codigo, t('alhondiga.auctions.info.tapListinFirst'))
      else if (tab.value === 'batches') void partidas.readPartida(codigo)
      else refuseReading(codigo, t('alhondiga.auctions.info.openBatchesFirst'))
    }, codigo)

  const chooseVenta = (venta: Venta) =>
    afterSaves(async () => {
      takeVenta(venta)
      await listines.reload({ preloader: t('alhondiga.auctions.info.loadingListins') })
      general.chooseArticle(head.Article, firstRow.value && barcodeOf(firstRow.value.Partida))
    })

  /** Saves the listing with the order line that was chosen for it. Without a choice it keeps the one that it has by now. */
  function saveOrderLine(opening: ListinVenta) {
    const chosen = editableListing?.LineaPedidoVenta
    function tie(stored: ListinVenta) {
      if (!chosen || sameRecord(chosen, opening.LineaPedidoVenta)) return {}
      if (sameRecord(stored.Cliente, opening.Cliente)) return { orderLine: chosen }
      tellOtherBuyer(chosen)
    }
    return queue.inTurn(() =>
      erp.operation(steps => saveChange(steps, opening, tie), {
        what: `${t('alhondiga.auctions.labels.batchOperations.options.orderLine')} · ${titleOf(opening)}`,
        subject: placeOf(opening),
      }),
    )
  }

  const opening = findRecord(list.value, editableListing)
  if (opening) show(opening)
  if (opening && saveOrderLinea) tab.value = 'batches'
  onMounted(() => {
    if (!opening) general.focusMissing()
    else if (saveOrderLinea) void saveOrderLine(opening)
    else select(opening)
  })

  // Closed or deleted after nobody waited any more: a save would open it again.
  watch(
    () => !!shown.value && position.value < 0 && !erp.busy.value && !queue.isLeaving.value,
    isGone => isGone && showFirst(),
  )
  watch(
    () => shown.value?.Id,
    id => id && general.loadLadder(),
    { immediate: true },
  )

  // A new day has another sale, and yesterday's may still take listings.
  useNewDay(() => goBack(true), { isOccupied: () => isUserOccupied() || isCounting.value || hasEntry() })

  return {
    list,
    shown,
    head,
    tab,
    isCounting,
    ended,
    goOnWithShown,
    general,
    partidas,
    firstRow,
    position,
    notice: notice.sheet,
    savingNow: isSaving,
    isLeaving: queue.isLeaving,
    reload: () => queue.inTurn(listines.reloadQuietly),
    moveTo,
    /** A new listing may be refused, and is then not left by the next tap. */
    selectTab: (wanted: ListinTab) => afterSaves(() => showTab(wanted), { isStep: !!shown.value }),
    readSoon,
    startListin,
    chooseVenta,
    deleteListing: () => afterSavesOfShown(end.deleteListing),
    closeListings: (choice: ListClosureType, onCancel: () => void) =>
      afterSavesOfShown(
        listin => listin && isCountConfirmed() && end.closeListings(listin, choice, onCancel),
      ),
    goToOrderLine: () =>
      afterSavesOfShown(
        currentListin =>
          isCountConfirmed() &&
          stack.open(AUCTION_PATHS.orderLines, { currentListin, listOpenListin: list.value }),
      ),
    leave() {
      queue.dropMoves()
      return erp.busy.value || queue.isLeaving.value
        ? tellStillWaiting()
        : afterSaves(async () => (await mayLeave()) && goBack())
    },
  }
}
