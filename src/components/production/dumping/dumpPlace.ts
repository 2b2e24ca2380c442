import { useParamRef } from '@tillora/params'
import { computed } from 'vue'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { t } from '@/js/i18n'
import { useTraceabilityStore } from '@/js/stores/traceability'

/**
 * Where the work goes. A page takes this once, when it is created, so that it sends what its header shows.
 * Recovery also opens without a line: the point then names it.
 */
export function takeDumpPlace() {
  const { lineaDeProduccionSeleccionada: linea, puntoDeVolcadoSeleccionado: punto } = useTraceabilityStore()
  const idLinea = (linea ?? punto?.LineaProduccion)?.Id
  return {
    linea,
    punto,
    /** For a write; says so when there are none. */
    requireIds: () => (idLinea && punto ? { idLinea, idPunto: punto.Id } : tellPuntoRequired()),
  }
}

export const tellPuntoRequired = () =>
  void BkNotification.Failure(t('production.dump.home.buttons.dump.validation.requiredDumpPoint'), 4000)

/** Where pallets go by serial number, a part of one can move only if the ERP updates its lines. */
export function useIsPartialOffered() {
  const bySerialNumber = useParamRef('trabajarConNumerosDeSerie')
  const updatesLines = useParamRef('ActualizarLineasNumeroSerieVolcado')
  return computed(() => !bySerialNumber.value || updatesLines.value)
}
