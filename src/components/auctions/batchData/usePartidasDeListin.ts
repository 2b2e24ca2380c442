import { findRecord, sameRecord } from '@tillora/common/entidad'
import type { ListinVenta, PartidaSubasta } from '@tillora/common/sales/subasta'
import { useParamRef } from '@tillora/params'
import { shallowReactive, shallowRef, watch } from 'vue'
import { refuseReading } from '@/components/common/reading/refuseReading'
import type { ReadingOutcome } from '@/components/common/reading/useLastReading'
import { connectionText, tellStillWaiting, type ErpSteps, type Outcome } from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { confirm } from '@/js/common/feedback/confirm'
import { t } from '@/js/i18n'
import { callFetchListinsByBatch } from '@/js/services/auctions/lookups'
import { entorno } from '@/js/stores/entorno'
import { findPartidas } from '../auctionLookups'
import type { Listines } from '../listin/useListines'
import type { ListinNotice } from '../listin/useListinNotice'
import type { ListinQueue } from '../listin/useListinQueue'
import type { useListinSave } from '../listin/useListinSave'
import { barcodeOf, hasRightEnvase, numberOf, readRow, rowsOf, withBultos } from '../rules/lineas'
import { termsOf, titleOf } from '../rules/listin'
import { toHundredths } from '../rules/precios'

interface Page {
  notice: ListinNotice
  saveChange: ReturnType<typeof useListinSave>['saveChange']
}

/** What the batch tab does to the listing on screen. */
export function usePartidasDeListin(
  { erp, list, shown, placeOf, readOpen }: Listines,
  { inTurn }: ListinQueue,
  { notice, saveChange }: Page,
) {
  const isContinuous = useParamRef('LecturaContinuaPartidasEnListinSubasta')
  /** The last one into the listing on screen. */
  const lastReading = shallowRef<ReadingOutcome | null>(null)
  /** Batches of several series that share the number typed last: the clerk has to choose one. */
  const alike = shallowRef<PartidaSubasta[]>([])
  /** The codes that were read into it, up to their verdicts. */
  let waiting = new Set<string>()
  let lastModified: { idListin?: number; barcode: string } | undefined

  watch(
    () => shown.value?.Id,
    () => {
      lastReading.value = null
      alike.value = []
      waiting = new Set()
    },
    { flush: 'sync' },
  )

  /**
   * Only ever for the listing that the clerk saw, also when another one has come up meanwhile. Goods may be meant for
   * that one, and are refused.
   */
  function forShown(work: (listin: ListinVenta) => unknown, codigo = '') {
    const seen = shown.value
    return inTurn(() => {
      if (!seen || (codigo && shown.value?.Id !== seen.Id)) return refuseReading(codigo)
      // An earlier label may have brought another buyer or price, which the clerk had not seen with this one.
      const { Cliente, CausaSinVender, Precio } = seen
      return work({ ...(findRecord(list.value, seen) ?? seen), Cliente, CausaSinVender, Precio })
    }, codigo)
  }

  /** Work on the listing that the clerk saw, named by what it is about. `onEnd` is told how it has gone. */
  const onShown = (
    about: string,
    work: (steps: ErpSteps, listin: ListinVenta) => Promise<unknown>,
    codigo = '',
    onEnd: (outcome: Outcome<unknown>) => void = () => {},
  ) =>
    forShown(listin => {
      const { released, ended } = erp.begin(steps => work(steps, listin), {
        what: `${about} · ${titleOf(listin)}`,
        subject: placeOf(listin),
      })
      return Promise.race([released, ended.then(onEnd)])
    }, codigo)

  /** Whether no other listing of the sale has it at another price. Undefined when that is not known. */
  async function hasOnePrecio(steps: ErpSteps, { Id: batchId }: PartidaSubasta, precio: number) {
    const saleId = entorno()?.Venta?.Id
    const holders =
      saleId && (await steps.read(() => callFetchListinsByBatch({ saleId, batchId }), { preloader: false }))
    return holders ? holders.every(({ Precio }) => toHundredths(Precio) === precio) : undefined
  }

  async function mayHaveOtherPrecio(steps: ErpSteps, partida: PartidaSubasta) {
    const isWanted = await steps.ask(() =>
      confirm({
        title: t('alhondiga.auctions.info.batchOperations.validationPrice.differentPrice'),
        text: t('alhondiga.auctions.info.batchOperations.validationPrice.differentPriceMsg', {
          partida: numberOf(partida),
        }),
        ok: t('common.continue'),
        onSheet: true,
      }),
    )
    if (!isWanted) return false
    if (partida.Articulo?.PeticionNumeroSerie)
      BkNotification.Alert(t('alhondiga.auctions.info.batchOperations.validationPrice.batchSold'))
    return !partida.Articulo?.PeticionNumeroSerie
  }

  /** A text about one label: others may have been read since. */
  const named = (codigo: string, key: string) => `${codigo} · ${t(key)}`

  function tellReadingFailed(codigo: string) {
    if (isContinuous.value)
      notice.tellReading('failed', named(codigo, 'alhondiga.auctions.info.batchOperations.batchLoadedError2'))
    else BkNotification.Failure(named(codigo, 'alhondiga.auctions.info.batchOperations.batchLoadedError'))
  }

  /** With the article: the goods are there, when only the new listing was forgotten. */
  function tellUnavailable({ Articulo }: ListinVenta, codigo: string) {
    const about = `${codigo} · ${Articulo.Nombre}`
    const text = named(about, 'alhondiga.auctions.info.generalOperations.articleByBarcodeNoAvailable')
    if (isContinuous.value) notice.tellReading('unavailable', text)
    else BkNotification.Alert(text)
  }

  const holds = ({ Lineas }: ListinVenta, codigo: string) =>
    !!Lineas?.some(({ Partida }) => barcodeOf(Partida) === codigo)

  /** Nothing is wrong when the listing has it by now: from another tablet, or from a save whose reply was lost. */
  const tellUnlessHeld = (listin: ListinVenta, partida: PartidaSubasta) =>
    holds(listin, barcodeOf(partida)) || tellUnavailable(listin, numberOf(partida))

  /** `codigo` has just found the batch. Gives whether the listing has it. */
  async function add(
    steps: ErpSteps,
    listin: ListinVenta,
    partida: PartidaSubasta,
    codigo = '',
    isPrecioAgreed = false,
  ): Promise<unknown> {
    const fits = (now: ListinVenta) =>
      hasRightEnvase(now, partida) ||
      void BkNotification.Failure(
        t('alhondiga.auctions.info.batchOperations.validateTypePackaging', { partida: numberOf(partida) }),
      )
    if (!fits(listin)) return false
    // Read beside what the save reads: each reply that the clerk waits for counts.
    const hasPrecio = isPrecioAgreed || hasOnePrecio(steps, partida, listin.Precio)
    let isJustFound = !!codigo && !isPrecioAgreed
    let isQuestion = false

    async function changeOf(stored: ListinVenta) {
      if (!fits(stored)) return
      const isOnePrecio = await hasPrecio
      isQuestion = isOnePrecio === false
      if (!isOnePrecio) return
      const [before, now] = [listin, stored].map(copy => rowIn(copy, partida)?.BultosVendidos)
      const isAsFound = isJustFound && now === before
      isJustFound = false
      // Another tablet may have sold it since it was found, even in this listing.
      const found = isAsFound
        ? [partida]
        : await steps.read(() => findPartidas(stored.Articulo.Id, codigo), {
            preloader: false,
            tellFailure: () => tellReadingFailed(codigo || numberOf(partida)),
          })
      const left = findRecord(found, partida)
      if (left) return { row: readRow(left, stored.Lineas) }
      if (found) tellUnlessHeld(stored, partida)
    }
    const isSaved = await saveChange(steps, listin, changeOf, termsOf)
    if (!isQuestion) return isSaved
    return (await mayHaveOtherPrecio(steps, partida)) && add(steps, listin, partida, codigo, true)
  }

  function offer(partidas: PartidaSubasta[], codigo: string) {
    if (lastReading.value?.codigo === codigo) lastReading.value = null
    alike.value = partidas
  }

  /** Whether the listing has the batch by then. */
  async function takePartida(
    steps: ErpSteps,
    listin: ListinVenta,
    reading: ReadingOutcome,
    preloader: string | false,
    tellNoneLeft: (listin: ListinVenta) => unknown,
  ) {
    const { codigo } = reading
    const found = await steps.read(() => findPartidas(listin.Articulo.Id, codigo), {
      preloader,
      tellFailure(error) {
        reading.detail = connectionText(error)
        tellReadingFailed(codigo)
      },
    })
    if (!found) return false
    const numbered = found.filter(({ Numero }) => `${Numero}` === codigo)
    // The choice must not hold up what is read after it.
    if (numbered.some(partida => !sameRecord(partida, numbered[0])))
      return void (sameRecord(shown.value, listin)
        ? forShown(() => offer(numbered, codigo), codigo)
        : refuseReading(codigo))
    if (!found[0]) {
      // The batch may have come after all, from a save whose reply and reload were lost.
      const now = !holds(listin, codigo) && (await readOpen(steps, listin))
      if (!now || !holds(now, codigo)) return tellNoneLeft(listin)
    }
    if (isContinuous.value)
      notice.tellReading('found', t('alhondiga.auctions.info.batchOperations.batchLoadedCorrect'))
    return !found[0] || add(steps, listin, found[0], codigo)
  }

  async function readPartida(
    codigo: string,
    tellNoneLeft: (listin: ListinVenta) => unknown = listin => tellUnavailable(listin, codigo),
  ) {
    const codes = waiting
    if (codes.has(codigo)) return tellStillWaiting(codigo)
    // Behind another label the preloader would come up late, and take the tap on «Nuevo listín».
    const preloader =
      !isContinuous.value && !codes.size && t('alhondiga.auctions.info.batchOperations.searchBatchPerBarCode')
    codes.add(codigo)
    const reading = shallowReactive<ReadingOutcome>({ codigo, state: 'waiting' })
    lastReading.value = reading
    await onShown(
      codigo,
      (steps, listin) => takePartida(steps, listin, reading, preloader, tellNoneLeft),
      codigo,
      ({ how, result }) => (reading.state = how === 'unanswered' ? how : result ? 'accepted' : 'refused'),
    )
    codes.delete(codigo)
  }

  /** For a batch read before the listing was there. */
  const readAgain = (partida: PartidaSubasta) =>
    readPartida(barcodeOf(partida), listin => tellUnlessHeld(listin, partida))

  const rowIn = (listin: ListinVenta | null, { Id }: PartidaSubasta) =>
    rowsOf(listin?.Lineas).find(({ Partida }) => Partida.Id === Id)

  /** What the clerk has judged by; `wanted` is no change, as after a lost reply. */
  const bultosIn = (partida: PartidaSubasta, wanted?: number) => {
    const seen = rowIn(shown.value, partida)?.BultosVendidos
    return (listin: ListinVenta) => {
      const bultos = rowIn(listin, partida)?.BultosVendidos
      return { [numberOf(partida)]: bultos === wanted ? seen : bultos }
    }
  }

  function changeBultos(partida: PartidaSubasta, bultos: number) {
    lastModified = { idListin: shown.value?.Id, barcode: barcodeOf(partida) }
    const judgedBy = bultosIn(partida, bultos)
    const isMore = bultos > (rowIn(shown.value, partida)?.BultosVendidos ?? 0)
    return onShown(`${numberOf(partida)} (${bultos})`, (steps, listin) =>
      saveChange(
        steps,
        listin,
        stored => {
          const row = rowIn(stored, partida)
          return row && { row: withBultos(row, bultos) }
        },
        stored => ({ ...(isMore && termsOf(stored)), ...judgedBy(stored) }),
      ),
    )
  }

  function deletePartida(partida: PartidaSubasta) {
    const title = `${t('alhondiga.auctions.info.batchOperations.confirmDeleteBatch.confirmationTitle')} ${numberOf(partida)}`
    const text = t('alhondiga.auctions.info.batchOperations.confirmDeleteBatch.confirmationMessage')
    const judgedBy = bultosIn(partida)
    return onShown(title, async (steps, listin) => {
      if (!rowIn(listin, partida)) return // Its bin was tapped twice.
      // Another listing may show by now.
      const question = {
        title: `${title} · ${titleOf(listin)}`,
        text,
        ok: t('common.continue'),
        onSheet: true,
      }
      if (await steps.ask(() => confirm(question)))
        await saveChange(steps, listin, () => ({ idPartidaRemoved: partida.Id }), judgedBy)
    })
  }

  const saveObservations = (observations: string) =>
    onShown(t('common.observations'), (steps, listin) =>
      saveChange(
        steps,
        listin,
        () => ({ observations }),
        ({ Observaciones }) => ({
          [t('common.observations')]: Observaciones === observations ? listin.Observaciones : Observaciones,
        }),
      ),
    )

  return {
    lastReading,
    alike,
    readPartida,
    readAgain,
    changeBultos,
    deletePartida,
    addPartida: (partida: PartidaSubasta) =>
      onShown(numberOf(partida), (steps, listin) => add(steps, listin, partida), numberOf(partida)),
    saveObservations,
    /** Only for the listing that it was cut down in: in any other, its rest would go at that one's price. */
    takeLastModifiedBatch({ Id }: ListinVenta) {
      if (lastModified?.idListin !== Id) return ''
      const { barcode } = lastModified
      lastModified = undefined
      return barcode
    },
  }
}
