import { EstadoOrdenCarga, EstadoPosicion } from '@tillora/common/sales/expedicion'
import type { Ref } from 'vue'
import { toastConnectionFailed, type ErpCall } from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { usePage } from '@/js/common/pageStack'
import { t } from '@/js/i18n'
import { callGetExpeditions } from '@/js/services/expeditions/loadingOrders'
import { noExpeditionFilters } from '@/js/stores/expeditions'
import { CON_PEDIDO, kindOfLinea } from '../expeditionKind'
import { centro } from '../ordenCarga'
import { callLookUp, whileLookingUp, type PaleReading } from '../reading/lookUpPale'
import { requestOf } from './expeditionFilters'

/** Opens the line on which a read pallet was loaded that day, whatever the filters hide. */
export function usePaleSearch(erp: ErpCall, day: Ref<string>) {
  const { stack, isActive } = usePage()

  return async (reading: PaleReading) => {
    const pale = await erp.readAction(
      () => callLookUp(reading, CON_PEDIDO),
      whileLookingUp(reading, CON_PEDIDO),
    )
    if (!pale) return

    const request = {
      ...requestOf(noExpeditionFilters(), day.value),
      EstadoOrdenCarga: [EstadoOrdenCarga.Finalizada, EstadoOrdenCarga.EnProceso],
      Centro: centro(),
    }
    const ordenes = await erp.read(() => callGetExpeditions(request), {
      preloader: t('commercialization.info.searchingLoadedPallet'),
      backText: t('common.searchCancelled'),
      tellFailure: toastConnectionFailed,
    })
    if (!ordenes || !isActive.value) return
    const linea = ordenes
      .flatMap(({ Lineas }) => Lineas ?? [])
      .find(({ Desglose }) =>
        Desglose?.some(
          ({ Estado, UnidadContenedora }) =>
            Estado === EstadoPosicion.Cargada && UnidadContenedora?.NumeroSerie === pale.NumeroSerie,
        ),
      )
    if (!linea) return BkNotification.Failure(t('commercialization.info.noLoadedPalletsFound'))

    await stack.open(kindOfLinea(linea).paths.loading, {
      lineExpedition: linea,
      expedition: linea.Expedicion,
      filtradoPorNumeroSerie: pale.NumeroSerie,
    })
  }
}
