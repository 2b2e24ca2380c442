/*
 * Ends what is being dumped at the current point, in one of two ways chosen by the line's
 * GenerarLotesEnVolcado. Either all active lotes end in one confirmed call, after which the dumps
 * reload, or a flag opens the popup for picking batches. The place is taken once at setup, so a
 * request acts on the point that was current then.
 */
import type { PuntoVolcado } from '@tillora/common/traceability/linea'
import { computed, ref } from 'vue'
import { useErpCall } from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { confirm } from '@/js/common/feedback/confirm'
import { t } from '@/js/i18n'
import { callFinalizarLotesActivosPuntoVolcado } from '@/js/services/traceability/volcado/cola'
import { takeDumpPlace, tellPuntoRequired } from '../dumpPlace'

/** The stop icon: the point's batches are picked from a list, its lotes all end at once. */
export function useFinishing(reloadVolcados: () => unknown) {
  const { linea, punto } = takeDumpPlace()
  const erp = useErpCall({ subject: punto && `puntoVolcado:${punto.Id}`, reload: reloadVolcados })
  const popupSearchPartidas = ref(false)

  async function FinalizarLotesActivosPuntoVolcado({ Id, Nombre }: PuntoVolcado) {
    const title = t('production.dump.logisticUnit.reading.finishPopup.finishLots.confirmationAlert.title')
    const text = t('production.dump.logisticUnit.reading.finishPopup.finishLots.confirmationAlert.text')
    if (!(await confirm({ title, text, onSheet: true }))) return
    const reply = await erp.writeReply(() => callFinalizarLotesActivosPuntoVolcado(Id), {
      what: `${title} · ${Nombre}`,
      preloader: t('production.dump.logisticUnit.reading.finishPopup.finishLots.loading.preloaderText'),
    })
    // Without a reply nothing is reloaded or told here. A reply with a false Valor is a refusal,
    // and its own Mensaje goes before the general text.
    if (!reply) return
    if (reply.Valor) return void reloadVolcados()
    BkNotification.Failure(
      reply.Mensaje ||
        t('production.dump.logisticUnit.reading.finishPopup.finishLots.loading.errorToastText'),
    )
  }

  function SolicitudFinalizarVolcado() {
    if (!punto) return tellPuntoRequired()
    // A missing linea counts like one that does not generate lotes and leads to the popup.
    if (linea?.GenerarLotesEnVolcado) return FinalizarLotesActivosPuntoVolcado(punto)
    popupSearchPartidas.value = true
  }

  // Nothing in here sets popupSearchPartidas back to false: whoever shows the popup must do it, or
  // isFinishing stays true.
  return {
    popupSearchPartidas,
    isFinishing: computed(() => popupSearchPartidas.value || erp.busy.value),
    SolicitudFinalizarVolcado,
  }
}
