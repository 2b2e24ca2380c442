/*
 * Loads scanned pallets onto an order without choosing a line. Each reading is looked up first and
 * then written, both within one ERP operation, and the outcome object tells the user how it went.
 * In continuous reading the preloaders are left out and the order is loaded again only when the
 * scanner closes; otherwise that happens after each write.
 */
import { ref } from 'vue'
import { otherKindAdvice, refuseReading } from '@/components/common/reading/refuseReading'
import { reasonOf, type ErpSteps } from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { usePage } from '@/js/common/pageStack'
import { t } from '@/js/i18n'
import { CallCargarPaleXOrdenCargaSinLineaOrden } from '@/js/services/expeditions/loading'
import { onReading } from '../ordenCarga'
import { callLookUp, otherKindOf, whileLookingUp, type PaleReading } from '../reading/lookUpPale'
import { useOutcome } from '../reading/useOutcome'
import { usePaleReadings } from '../reading/usePaleReadings'
import type { OrdenCargaState } from './useOrdenCarga'

/** Pallets read onto the whole order: the ERP finds their line. */
export function useDocumentReading({ handed, kind, isContinuous, reload }: OrdenCargaState) {
  const { isActive } = usePage()
  const outcome = useOutcome(kind.text, { soundsRefusals: kind.conPedido })
  /** Or may have been: the ERP's reply can be lost. */
  const wereLoaded = ref(false)

  const tellUnknown = (reason: string) =>
    kind.conPedido ? outcome.failure(reason) : BkNotification.Alert(reason, kind.text('common.error'))

  // Gives true only if the reply reports at least one loaded pallet. A refused or failed lookup,
  // or a lost reply, gives false.
  async function loadPale(steps: ErpSteps, reading: PaleReading) {
    const tellFailure = (error: unknown) => outcome.noReply(reading.codigo, error)
    const pale = await steps.readAction(() => callLookUp(reading, kind), {
      preloader: !isContinuous.value && whileLookingUp(reading, kind).preloader,
      // The ERP's reason comes first, followed by advice about the other kind of pallet on a line
      // of its own.
      onRefused: refusal => tellUnknown(`${reasonOf(refusal)}\n${otherKindAdvice(otherKindOf(reading))}`),
      tellFailure,
    })
    // Null is an answer without a pallet, so the code is refused here. Any other empty result just
    // ends the reading.
    if (pale === null) refuseReading(reading.codigo)
    if (!pale) return false

    // Set before the write, so it stays true even when no reply comes.
    wereLoaded.value = true
    const reply = await steps.writeReply(
      () => CallCargarPaleXOrdenCargaSinLineaOrden([pale], handed.Id, kind.conPedido),
      {
        what: `${t('commercialization.common.loadPallet')} ${pale.NumeroSerie}`,
        tellsByName: true,
        preloader: !isContinuous.value && t('commercialization.info.loadingPallet'),
        tellFailure,
      },
    )
    const loaded = reply ? outcome.ofLoad(reply, pale.NumeroSerie) : []
    // Not awaited, so the reading's result doesn't wait for the order to load.
    if (!isContinuous.value && isActive.value) void reload()
    return loaded.length > 0
  }

  const { read, afterReadings, pending } = usePaleReadings(outcome, (reading, erp) =>
    erp.begin(steps => loadPale(steps, reading), onReading(handed, reading.codigo)),
  )
  // Does nothing outside continuous reading, where each write has already started a reload.
  const closeScanner = () => isContinuous.value && afterReadings(reload)

  return { outcome, read, closeScanner, pending, wereLoaded }
}
