/*
 * Decides what happens to each pallet that is scanned or typed on the loading page. With
 * continuous reading it is sent at once by its code, and the ERP finds the pallet and the slot.
 * Otherwise, and whenever the scanner is open for reservations, the pallet is looked up and
 * confirmed by the user before it is reserved or loaded. Both ways end in the shared line, which
 * is read again after the scanner closes.
 */
import type { UnidadContenedora } from '@tillora/common/traceability/pale'
import { computed, ref } from 'vue'
import { refuseReading } from '@/components/common/reading/refuseReading'
import { byAlert, type ErpCall } from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { usePage } from '@/js/common/pageStack'
import { t } from '@/js/i18n'
import { OTHER_PRODUCT_TEXT } from '../fixedTexts'
import { holdsProducto, onPales, onReading } from '../ordenCarga'
import { callLookUp, whileLookingUp, type PaleReading } from '../reading/lookUpPale'
import { usePaleReadings } from '../reading/usePaleReadings'
import { decideOnPale } from './readingDecision'
import type { LineaState } from './useLinea'
import type { Loading } from './useLoading'

interface Screen {
  closeScanner: () => void
  /**
   * Undefined counts as a no, just like false.
   */
  confirmPale: (pale: UnidadContenedora) => Promise<boolean> | undefined
}

export function useLineaReading(state: LineaState, loading: Loading, { closeScanner, confirmPale }: Screen) {
  const { orden, kind, erp, outcome, isContinuous, linea, cargados, reload, reloadDelPedido, toDocument } =
    state
  const { isActive } = usePage()
  /** What the open scanner reads for. Each of those pallets is confirmed, with continuous reading too. */
  const isForReservation = ref(false)
  // With continuous reading on, opening the scanner for reservations still makes this false, as
  // each pallet needs its question.
  const readsInARow = computed(() => !!isContinuous.value && !isForReservation.value)

  function loadAtOnce({ codigo, isBarcode }: PaleReading, erp: ErpCall) {
    // Only the code is known here, so Id is 0 and the code goes into the field that fits how it
    // was read.
    const pale = isBarcode ? { Id: 0, CodigoBarrasPale: codigo } : { Id: 0, NumeroSerie: codigo }
    const begun = erp.begin(
      steps =>
        loading.reserveAndLoad(steps, [pale], {
          tellsByName: true,
          preloader: false,
          tellFailure: error => outcome.noReply(codigo, error),
        }),
      onReading(orden, codigo),
    )
    // Whatever was sent may have changed the reservations, even if no reply came, so the list is
    // skipped only for unsent ones. The caller gets the begun operation without waiting for this.
    void begun.ended.then(({ how }) => how !== 'unsent' && reloadDelPedido())
    return begun
  }

  async function askFirst(reading: PaleReading) {
    const pale = await erp.readAction(() => callLookUp(reading, kind), {
      ...byAlert(kind.text('common.error')),
      ...whileLookingUp(reading, kind),
    })
    // The page was left during the look-up and no pallet came of it, so the code is reported as
    // refused.
    if (!pale && !isActive.value) refuseReading(reading.codigo)
    if (!pale) return
    // Kinds without a sales order are checked against the line's product here, before the user is
    // asked anything.
    if (!kind.conPedido && !holdsProducto(pale, linea.value))
      return BkNotification.Failure(OTHER_PRODUCT_TEXT)
    readings.stopWaiting()
    if (!(await confirmPale(pale))) return
    const place = onPales(orden, t('common.pallet'), [pale])
    if (!reading.onlyReserves) return erp.operation(steps => decideOnPale(state, loading, steps, pale), place)

    // A reservation that failed has already been told in reserve, so only success is told here.
    if (!(await erp.operation(steps => loading.reserve(steps, pale), place))) return
    BkNotification.Toast(
      kind.text('commercialization.info.palletIsReservedSuccessfully', { pallet: pale.NumeroSerie }),
    )
    void reloadDelPedido()
  }

  const readings = usePaleReadings(outcome, (reading, erp) =>
    isContinuous.value && !reading.onlyReserves ? loadAtOnce(reading, erp) : askFirst(reading),
  )

  function read(reading: PaleReading) {
    // Loaded pallets count, not reserved ones: with 33 of 33 loaded the scanner closes, while 32
    // loaded and 1 reserved still lets a pallet be read.
    if (cargados.value.length < linea.value.CantidadTotalPales)
      return readings.read({ ...reading, onlyReserves: isForReservation.value })
    closeScanner()
    BkNotification.Failure(kind.text('commercialization.info.totalLoadHasBeenReached'))
  }

  return {
    readsInARow,
    isForReservation,
    read,
    // Readings in a row may still be under way when the scanner closes, so the reload is handed
    // over to run after them.
    scannerClosed: () => (readsInARow.value ? readings.afterReadings(reload) : reload()),
    goBack: () => readings.afterReadings(toDocument),
  }
}
