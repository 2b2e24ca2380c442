/*
 * Finds where a read pallet was loaded: it identifies the pallet, loads the finished and
 * in-process groups for the day without filters, and opens the loading page of the line that holds
 * it. The loads go through the list's own groups, so their contents are replaced by the unfiltered
 * lines.
 */
import { EstadoPosicion } from '@tillora/common/sales/expedicion'
import type { Ref } from 'vue'
import type { ErpCall } from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { usePage } from '@/js/common/pageStack'
import { t } from '@/js/i18n'
import { noExpeditionFilters } from '@/js/stores/expeditions'
import { CON_PEDIDO, kindOfLinea } from '../expeditionKind'
import { callLookUp, whileLookingUp, type PaleReading } from '../reading/lookUpPale'
import { requestOf } from './expeditionFilters'
import type { ExpeditionGroups } from './useExpeditionGroups'

/** Opens the line on which a read pallet was loaded that day, whatever the filters hide. */
export function usePaleSearch(erp: ErpCall, groups: ExpeditionGroups, day: Ref<string>) {
  const { stack, isActive } = usePage()

  return async (reading: PaleReading) => {
    const pale = await erp.readAction(
      () => callLookUp(reading, CON_PEDIDO),
      whileLookingUp(reading, CON_PEDIDO),
    )
    if (!pale) return

    const request = requestOf(noExpeditionFilters(), day.value)
    const preloader = t('commercialization.info.searchingLoadedPallet')
    const finished = await groups.load(groups.finished, request, preloader)
    const inProcess = await groups.load(groups.inProcess, request, preloader)
    // One failed load does not end the search, as the line may be in the other group.
    const linea = [...(finished ?? []), ...(inProcess ?? [])].find(({ Desglose }) =>
      Desglose?.some(
        ({ Estado, UnidadContenedora }) =>
          Estado === EstadoPosicion.Cargada && UnidadContenedora?.NumeroSerie === pale.NumeroSerie,
      ),
    )
    // The user may have left the page during the requests, and then nothing may open or be
    // reported on top of another one.
    if (!isActive.value) return
    // "Not found" can be said only when both groups were read. Otherwise the first known failure
    // is shown, or that the search was cancelled.
    if (!linea)
      return BkNotification.Failure(
        finished && inProcess
          ? t('commercialization.info.noLoadedPalletsFound')
          : groups.finished.failure || groups.inProcess.failure || t('common.searchCancelled'),
      )

    // The line decides between the pages with and without sales order; the pallet was looked up as
    // CON_PEDIDO before its line was known.
    await stack.open(kindOfLinea(linea).paths.loading, {
      lineExpedition: linea,
      expedition: linea.Expedicion,
      filtradoPorNumeroSerie: pale.NumeroSerie,
    })
  }
}
