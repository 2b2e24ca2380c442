/*
 * Runs the picking at one location: the user taps or scans an article, which selects an entry, and
 * then confirms a portion and a destination, which is written to the ERP. The list, the chosen
 * location and the filter text live in the commercialisation store and are shared with the index
 * page. Each action first waits for `isFresh`, and then looks at the entries again, because they
 * may have been replaced during the wait. After a reply the list is read again, whether the move
 * was accepted or refused.
 */
import type { Ubicacion } from '@tillora/common/traceability/ubicacion'
import type { ExistenciasUbicacionParaRecoleccion as Entry } from '@tillora/common/warehouse/listas'
import { storeToRefs } from 'pinia'
import { computed } from 'vue'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { t, withColon } from '@/js/i18n'
import { callUpdateQuantityPickingList } from '@/js/services/warehouse/locationLists'
import { useCommercialisationStore } from '@/js/stores/commercialisation'
import { formatNumber } from '@/js/utils/number'
import { hasBarcode } from '../locationLists/listRows'
import type { Portion } from '../locationLists/PortionField.vue'
import { countsMove, useLocationDetails, type DetailsProps } from '../locationLists/useLocationDetails'
import {
  articuloOf,
  documentWordsOf,
  elementosOf,
  isNamed,
  leftToPick,
  maximumOf,
  pickingSubjectOf,
} from './pickingList'
import { sumOf } from '../quantities'

const warn = (text: string) => BkNotification.Alert(text, t('common.warning'))

export function usePickingDetails(props: DetailsProps) {
  const store = useCommercialisationStore()
  const { pickingList, locationSelected, filterText } = storeToRefs(store)
  // Without a picking list there are no entries, even if the store still holds those of a
  // location.
  const entries = computed(() =>
    pickingList.value ? ((store.locationsArticlesSelected ?? []) as Entry[]) : [],
  )
  const shownEntries = computed(() =>
    entries.value.filter(entry => isNamed(articuloOf(entry), filterText.value)),
  )
  // Matches by article id and not by object, because a reload builds new entries. An entry that
  // the user tapped earlier thus leads to its present counterpart, or to undefined if it is gone.
  const entryHere = (like: Entry) => entries.value.find(entry => articuloOf(entry).Id === articuloOf(like).Id)
  const { erp, selected, reload, record, isFresh, articleReader, disallowLocationAdvancement } =
    useLocationDetails(props, {
      flag: 'ResetFrmLocationSales',
      // A function, so the subject follows the list that is in the store at the time of the call.
      subject: () => pickingSubjectOf(pickingList.value),
      find: entryHere,
      leftOf: maximumOf,
    })

  function select(entry: Entry) {
    if (leftToPick(entry.MercanciaListaDeUbicacionesParaRecoleccion) > 0) selected.value = entry
    else BkNotification.Failure(t('salesPicking.allPicked'))
  }

  async function EventArticleQuantitySelected(tapped: Entry) {
    if (disallowLocationAdvancement.value || !(await isFresh())) return
    // The tapped entry may date from before the check, so its present counterpart is selected,
    // with current quantities.
    const entry = entryHere(tapped)
    if (entry) select(entry)
  }

  const CodeScannerReaded = articleReader(async codigo => {
    if (!(await isFresh()) || !pickingList.value) return
    // Searches all locations first, so that a code found only at another location can be told
    // apart from one that the document does not ask for.
    const anywhere = pickingList.value.Lineas.find(entry => hasBarcode(articuloOf(entry), codigo))
    const entry = anywhere && entryHere(anywhere)
    if (entry) {
      // The filter may hide the scanned entry. Its text is set aside in the store and cleared, so
      // the selected row can be seen.
      if (!shownEntries.value.includes(entry)) {
        store.filterAside = filterText.value
        filterText.value = ''
      }
      return select(entry)
    }
    // From here on the article cannot be picked at this location, and the lines that ask for it
    // decide which message the user gets.
    const asked = anywhere
      ? [anywhere.MercanciaListaDeUbicacionesParaRecoleccion]
      : pickingList.value.LineasSinExistencias.filter(({ Articulo }) => hasBarcode(Articulo, codigo))
    if (!asked.length)
      return BkNotification.Alert(
        t('salesPicking.unknownCode', { document: documentWordsOf(pickingList.value) }),
        t('locationLists.cannotAdd'),
      )
    // Comes before the stock message, so an article that is fully picked is not reported as out of
    // stock.
    if (!asked.some(linea => leftToPick(linea) > 0))
      return BkNotification.Failure(t('salesPicking.allPicked'))
    if (!anywhere) return BkNotification.Failure(t('salesPicking.nothingInStock'))
    const { Codigo: code, Nombre: name } = locationSelected.value ?? {}
    BkNotification.Alert(t('salesPicking.elsewhere.text', { code, name }), t('salesPicking.elsewhere.title'))
  })

  async function Confirm(portion: Portion, destino: Ubicacion | null) {
    const entry = selected.value
    if (!entry) return
    if (!destino) return warn(t('locationLists.needsDestination'))
    if (destino.Id === entry.Ubicacion.Id) return warn(t('salesPicking.sameLocation'))
    // An article that requires a serial number needs a chosen stock line; a bare quantity does not
    // say which piece was taken.
    if (articuloOf(entry).PeticionNumeroSerie && !portion.existencia)
      return warn(t('locationLists.needsSerial'))
    // The user may have closed or changed the selection during the check. The portion was entered
    // for `entry`, so it must not be written for another one.
    if (!(await isFresh()) || selected.value !== entry) return

    // Clears the selection only while it is still this entry, so a late call does not close one
    // that the user has opened since.
    function close() {
      if (selected.value === entry) selected.value = undefined
    }
    const elementos = elementosOf(entry, portion, destino)
    const quantity = formatNumber(
      sumOf(elementos, ({ Cantidad }) => Cantidad),
      6,
    )
    const goods = [articuloOf(entry).Nombre, portion.existencia?.NumeroSerie].filter(Boolean).join(' ')
    await record(async () => {
      const reply = await erp.writeReply(
        (sent: { values: typeof elementos }) => {
          // The entry closes as the call is made, before the reply, so the same portion is not
          // left open to be confirmed again.
          close()
          return callUpdateQuantityPickingList(sent.values)
        },
        {
          preloader: t('salesPicking.updating'),
          reload: () => reload(true),
          counts: countsMove(
            `${withColon(goods)} ${quantity} → ${destino.Nombre}`,
            elementos,
            portion,
            close,
          ),
        },
      )
      if (!reply) return
      // The first failed validation gives the most precise reason. Its message is preferred, then
      // the reply's own, then a general text.
      const failed = reply.respuestasValidacion?.find(({ valor }) => !valor)
      if (!reply.Valor)
        BkNotification.Failure(failed?.mensaje || reply.Mensaje || t('salesPicking.notUpdated'))
      // Another tablet may have served the order.
      await reload(!reply.Valor)
    })
  }

  return {
    pickingList,
    locationSelected,
    filterText,
    shownEntries,
    selected,
    EventArticleQuantitySelected,
    CodeScannerReaded,
    Confirm,
  }
}
