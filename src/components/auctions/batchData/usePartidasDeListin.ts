import { findRecord, sameRecord } from '@tillora/common/entidad'
import type { ListinVenta, PartidaSubasta } from '@tillora/common/sales/subasta'
import { useParamRef } from '@tillora/params'
import { shallowReactive, shallowRef, watch } from 'vue'
import { refuseReading } from '@/components/common/reading/refuseReading'
import type { ReadingOutcome } from '@/components/common/reading/useLastReading'
import { tellStillWaiting } from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { t } from '@/js/i18n'
import { callFetchListinsByBatch } from '@/js/services/auctions/lookups'
import { entorno } from '@/js/stores/entorno'
import { findPartidas } from '../auctionLookups'
import type { Ask } from '../listin/listinChecks'
import type { Listines } from '../listin/useListines'
import type { ListinNotice } from '../listin/useListinNotice'
import type { ListinQueue } from '../listin/useListinQueue'
import type { useListinSave } from '../listin/useListinSave'
import { barcodeOf, hasRightEnvase, numberOf, readRow, rowsOf, withBultos } from '../rules/lineas'
import { toHundredths } from '../rules/precios'

interface Page {
  ask: Ask
  notice: ListinNotice
  saveChange: ReturnType<typeof useListinSave>['saveChange']
}

/** What the batch tab does to the listing on screen. */
export function usePartidasDeListin(
  { erp, shown, reloadQuietly }: Listines,
  { inTurn }: ListinQueue,
  { ask, notice, saveChange }: Page,
) {
  const isContinuous = useParamRef('LecturaContinuaPartidasEnListinSubasta')
  /** Of the listing on screen. */
  const lastReading = shallowRef<ReadingOutcome | null>(null)
  /** The codes that were read into it, up to their verdicts. */
  let waiting = new Set<string>()
  let lastModifiedBatch = ''

  watch(
    () => shown.value?.Id,
    () => {
      lastReading.value = null
      waiting = new Set()
    },
    { flush: 'sync' },
  )

  /** Only ever for the listing that the clerk saw: never for one that has come up meanwhile. */
  function forShown(work: (listin: ListinVenta) => unknown, codigo = '') {
    const id = shown.value?.Id
    return inTurn(
      () => (shown.value && shown.value.Id === id ? work(shown.value) : refuseReading(codigo)),
      codigo,
    )
  }

  async function mayHavePrecio(partida: PartidaSubasta, precio: number) {
    const saleId = entorno()?.Venta?.Id
    const holders =
      saleId &&
      (await erp.read(() => callFetchListinsByBatch({ saleId, batchId: partida.Id }), {
        preloader: false,
      }))
    if (!holders) return false
    if (holders.every(({ Precio }) => toHundredths(Precio) === precio)) return true

    if (
      !(await ask(
        t('alhondiga.auctions.info.batchOperations.validationPrice.differentPrice'),
        t('alhondiga.auctions.info.batchOperations.validationPrice.differentPriceMsg'),
      ))
    )
      return false
    if (partida.Articulo?.PeticionNumeroSerie)
      BkNotification.Alert(t('alhondiga.auctions.info.batchOperations.validationPrice.batchSold'))
    return !partida.Articulo?.PeticionNumeroSerie
  }

  function tellReadingFailed() {
    if (isContinuous.value)
      notice.tellReading('failed', t('alhondiga.auctions.info.batchOperations.batchLoadedError2'))
    else BkNotification.Failure(t('alhondiga.auctions.info.batchOperations.batchLoadedError'))
  }

  function tellUnavailable() {
    const text = t('alhondiga.auctions.info.generalOperations.articleByBarcodeNoAvailable')
    if (isContinuous.value) notice.tellReading('unavailable', text)
    else BkNotification.Alert(text)
  }

  const bultosOf = (partida: PartidaSubasta) =>
    rowsOf(shown.value?.Lineas).find(({ Partida }) => sameRecord(Partida, partida))?.BultosVendidos ?? 0

  /** Nothing is wrong when the listing has it by now: from another tablet, or from a save whose reply was lost. */
  const tellUnlessHeld = ({ Lineas }: ListinVenta, partida: PartidaSubasta) =>
    Lineas?.some(({ Partida }) => sameRecord(Partida, partida)) || tellUnavailable()

  /** `codigo` has found the batch. Gives whether the listing has more of it than before. */
  async function add(listin: ListinVenta, partida: PartidaSubasta, codigo = '') {
    const before = bultosOf(partida)
    const fits = (now: ListinVenta) =>
      hasRightEnvase(now, partida) ||
      void BkNotification.Failure(t('alhondiga.auctions.info.batchOperations.validateTypePackaging'))
    if (!fits(listin) || !(await mayHavePrecio(partida, listin.Precio))) return false

    await saveChange(async (stored, steps) => {
      if (!fits(stored)) return
      // Another tablet may have sold it since it was found, even in this listing.
      const found = await steps.read(() => findPartidas(stored.Articulo.Id, codigo), {
        preloader: false,
        tellFailure: tellReadingFailed,
      })
      const left = findRecord(found, partida)
      if (left) return { row: readRow(left, stored.Lineas) }
      if (found) tellUnlessHeld(stored, partida)
    })
    return bultosOf(partida) > before
  }

  /** Whether the listing has it after all, from a save whose reply and reload were lost. */
  async function hasCome(codigo: string, before: ListinVenta) {
    const holds = (listin: ListinVenta | null) =>
      !!listin?.Lineas?.some(({ Partida }) => barcodeOf(Partida) === codigo)
    return !holds(before) && (await reloadQuietly()) && holds(shown.value)
  }

  /** Whether the listing has the batch by then. */
  async function takePartida(
    listin: ListinVenta,
    codigo: string,
    tellNoneLeft: (listin: ListinVenta) => unknown,
  ) {
    const found = await erp.read(() => findPartidas(listin.Articulo.Id, codigo), {
      preloader: !isContinuous.value && t('alhondiga.auctions.info.batchOperations.searchBatchPerBarCode'),
      tellFailure: tellReadingFailed,
    })
    if (!found) return false
    if (!found[0] && !(await hasCome(codigo, listin))) return tellNoneLeft(listin)
    if (isContinuous.value)
      notice.tellReading('found', t('alhondiga.auctions.info.batchOperations.batchLoadedCorrect'))
    return !found[0] || add(listin, found[0], codigo)
  }

  async function readPartida(
    codigo: string,
    tellNoneLeft: (listin: ListinVenta) => unknown = tellUnavailable,
  ) {
    const codes = waiting
    if (codes.has(codigo)) return tellStillWaiting()
    codes.add(codigo)
    const reading = shallowReactive<ReadingOutcome>({ codigo, state: 'waiting' })
    lastReading.value = reading
    await forShown(async listin => {
      if (await takePartida(listin, codigo, tellNoneLeft)) reading.state = 'accepted'
    }, codigo)
    codes.delete(codigo)
    if (reading.state === 'waiting') reading.state = 'refused'
  }

  /** For a batch read before the listing was there. */
  const readAgain = (partida: PartidaSubasta) =>
    readPartida(barcodeOf(partida), listin => tellUnlessHeld(listin, partida))

  function changeBultos(partida: PartidaSubasta, bultos: number) {
    lastModifiedBatch = barcodeOf(partida)
    const rowIn = (listin: ListinVenta | null) =>
      rowsOf(listin?.Lineas).find(({ Partida }) => Partida.Id === partida.Id)
    const seen = rowIn(shown.value)?.BultosVendidos
    return forShown(() =>
      saveChange(stored => {
        const row = rowIn(stored)
        if (row && [seen, bultos].includes(row.BultosVendidos)) return { row: withBultos(row, bultos) }
        BkNotification.Failure(
          row
            ? t('alhondiga.auctions.info.batchOperations.batchChanged')
            : t('alhondiga.auctions.info.batchOperations.batchGone'),
        )
      }),
    )
  }

  const deletePartida = ({ Id }: PartidaSubasta) =>
    forShown(async () => {
      if (
        await ask(
          t('alhondiga.auctions.info.batchOperations.confirmDeleteBatch.confirmationTitle'),
          t('alhondiga.auctions.info.batchOperations.confirmDeleteBatch.confirmationMessage'),
        )
      )
        await saveChange(() => ({ idPartidaRemoved: Id }))
    })

  return {
    lastReading,
    readPartida,
    readAgain,
    changeBultos,
    deletePartida,
    addPartida: (partida: PartidaSubasta) => forShown(listin => add(listin, partida), numberOf(partida)),
    saveObservations: (observations: string) => forShown(() => saveChange(() => ({ observations }))),
    takeLastModifiedBatch() {
      const barcode = lastModifiedBatch
      lastModifiedBatch = ''
      return barcode
    },
  }
}
