/*
 * Lets the user choose one stock line by search or scan, complete it and save it to a work part.
 * Both ways end in selectArticle, which starts a new entry; scans take turns and are refused while
 * a choice stands. After a save, onSaved looks up the current entry by its key among what the ERP
 * has, and either closes the dialog or leaves the missing amount in the form. A change of opened
 * clears the choice and the waiting scans.
 */
import { findRecord } from '@tillora/common/entidad'
import type { ExistenciaReparacion, NuevaEntrada } from '@tillora/common/reparaciones'
import { computed, reactive, ref, shallowRef, watch, type Ref } from 'vue'
import { refuseReading } from '@/components/common/reading/refuseReading'
import { useReadingQueue } from '@/components/common/reading/useReadingQueue'
import { filtroOf } from '@/components/common/search/searchKind'
import { newEntry, toastConnectionFailed, type ErpCall } from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { t, withColon } from '@/js/i18n'
import { callFetchWarehouses } from '@/js/services/repairs/articles'
import { callFetchAccumulatedStock } from '@/js/services/repairs/lookups'
import { isAxiosError } from '@/js/utils/isAxiosError'
import { notifyReadingError } from '@/js/utils/notifyReadingError'
import { parseQuantity } from '@/js/utils/number'
import { amountLeft, saveArticles, startingQuantityOf } from './saveArticles'

const EMPTY = { amount: null as number | null, price: '', observations: '' }

/** One article from any warehouse, searched or scanned. */
export function useAddArticle(erp: ErpCall, workPartId: number, opened: Ref<boolean>, onAdded: () => void) {
  const selectedArticle = shallowRef<ExistenciaReparacion | null>(null)
  const form = reactive({ ...EMPTY })
  const isSavingArticle = ref(false)
  // Renewed with each choice and after a recorded save, but not after a save without reply, so
  // that a repeated attempt goes out under the same key while the description is unchanged.
  let entry = newEntry()
  const readings = useReadingQueue()

  const isMiscellaneous = computed(() => !!selectedArticle.value?.Articulo.TipoVarios)
  const price = computed(() => parseQuantity(form.price))
  // For an ordinary article, text left in the observations is neither sent nor part of the key.
  const description = computed(() => (isMiscellaneous.value ? form.observations : ''))
  /** Only its description tells one miscellaneous article from another. */
  const entryKey = () => `${entry}/${description.value}`
  // A price of 0 will do, as only null blocks it. The amount is not judged here but in
  // handleSaveArticle, which can tell the user what is lacking.
  const isSaveArticleEnabled = computed(
    () =>
      !!selectedArticle.value &&
      (!isMiscellaneous.value || (price.value !== null && !!form.observations.trim())),
  )

  const search = async (filter: string) =>
    (await callFetchAccumulatedStock({ filter })).filter(line => line.Articulo)

  /** None, too, when the ERP answers anything but a list. */
  async function fetchOwnWarehouses() {
    try {
      return await callFetchWarehouses(workPartId)
    } catch (error) {
      // Without any response the whole lookup fails, instead of choosing as if the part had no
      // warehouses of its own.
      if (isAxiosError(error) && !error.response) throw error
      return []
    }
  }

  /** Of several warehouses one that has any, and of those one of the part's own. */
  async function searchByBarcode(code: string) {
    const lines = await search(filtroOf(code, true))
    // A single line leaves nothing to prefer, so the second call is spared.
    const own = lines.length > 1 ? await fetchOwnWarehouses() : []
    const isOwn = ({ Almacen }: ExistenciaReparacion) => !!findRecord(own, Almacen)
    const inStock = lines.filter(({ Cantidad }) => Cantidad > 0)
    // With 0 in an own warehouse, 5 in a foreign one and 3 in another own one, the line with 3
    // wins; without that one, the foreign 5. Only when none has stock does an empty own warehouse
    // count.
    return inStock.find(isOwn) ?? inStock[0] ?? lines.find(isOwn) ?? lines[0] ?? null
  }

  function selectArticle(line: ExistenciaReparacion | null) {
    selectedArticle.value = line
    entry = newEntry()
    // Choosing a line sets just the amount, at most 1: stock of 0.4 gives 0.4, stock of 30 gives
    // 1. Price and observations are emptied only when the choice is cleared.
    Object.assign(form, line ? { amount: startingQuantityOf(line) } : EMPTY)
  }

  const refuseWhileChosen = (code: string) => refuseReading(code, t('codeScanner.info.clearChoiceFirst'))

  const fetchArticleByBarcode = readings.inTurn(async code => {
    if (selectedArticle.value) return refuseWhileChosen(code)
    // Null means that the search found nothing, and is told below. Undefined matches none of the
    // branches, so no missing article is reported for a search that gave no answer.
    const line = await erp.read(() => searchByBarcode(code), {
      latest: 'barcode',
      stillWanted: () => opened.value,
      preloader: t('repairArticles.searchingBarcode'),
      tellFailure: toastConnectionFailed,
    })
    // Back takes the preloader away, and another one may have been chosen by hand since.
    if (line && selectedArticle.value) refuseWhileChosen(code)
    else if (line) selectArticle(line)
    else if (line === null)
      notifyReadingError(`${withColon(code)} ${t('searchEntityERP.noResultsToastText')}`)
  }, 'article')

  function onSaved(saved: Map<string, NuevaEntrada>) {
    onAdded()
    const sent = saved.get(entryKey())
    // What was saved may belong to an earlier entry, or to another description of this one; the
    // form is then left alone.
    if (!sent) return
    entry = newEntry()
    // If 2 were saved and the form now says 5, the dialog stays open with 3, under a new key. If
    // it still says 2, nothing is left and it closes.
    const left = amountLeft(form.amount, sent)
    if (left === undefined) opened.value = false
    else form.amount = left
  }

  async function handleSaveArticle() {
    const line = selectedArticle.value
    if (!line || !isSaveArticleEnabled.value) return
    // Null and 0 both stop here, as do negative amounts.
    if (!form.amount || form.amount < 0) return BkNotification.Failure(t('repairArticles.needsQuantity'))

    // The price is known not to be null for a miscellaneous article, because isSaveArticleEnabled
    // has required it.
    const entrada = {
      Almacen: { Id: line.Almacen.Id },
      Articulo: line.Articulo,
      Cantidad: form.amount,
      Observaciones: description.value,
      Precio: isMiscellaneous.value ? price.value! : 0,
    }
    isSavingArticle.value = true
    await saveArticles(erp, {
      workPartId,
      real: { DatosEntrada: [entrada] },
      entries: [entryKey()],
      preloader: t('common.saving'),
      done: t('repairArticles.saved'),
      failed: t('repairArticles.saveFailed'),
      onSaved,
    })
    isSavingArticle.value = false
  }

  // Runs on opening as well as on closing, so no choice or waiting scan passes from one use of the
  // dialog to the next.
  watch(opened, () => {
    selectArticle(null)
    erp.forget('barcode')
    readings.dropWaiting()
  })

  return {
    selectedArticle,
    form,
    isMiscellaneous,
    isSaveArticleEnabled,
    isSavingArticle,
    fetchArticles: (text: string) => search(text && filtroOf(text)),
    selectArticle,
    fetchArticleByBarcode,
    handleSaveArticle,
  }
}
