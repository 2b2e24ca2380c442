import type { ConId } from '@tillora/common/entidad'
import type { Existencia } from '@tillora/common/traceability/pale'
import type { Partida } from '@tillora/common/traceability/partida'
import { shallowRef } from 'vue'
import { alertRefusal, useErpCall, type ErpCall, type Subject } from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { t } from '@/js/i18n'
import {
  callObteneElementoDeProduccionPorIdArticuloNumeroSerie,
  callObteneElementoDeProduccionPorIdPartida,
} from '@/js/services/traceability/volcado/lectura'
import { callVolcarPartidaCompleta } from '@/js/services/traceability/volcado/volcado'
import { announceMovimiento } from '../dumpEvents'
import { takeDumpPlace } from '../dumpPlace'
import { numberOf } from '../dumpTexts'
import { ComprobarVolcadoSinConfirmacion, takeSelection, useDumpNavigation } from '../useDumpNavigation'

/** The whole batch: no checks, and no link to order lines. `onAttempted` follows whatever the ERP answers. */
export function usePartidaDump(onAttempted: () => void) {
  const { requireIds } = takeDumpPlace()
  const { openUnidadDump } = useDumpNavigation()
  const partida = shallowRef<(ConId & Partial<Partida>) | null>(takeSelection('partidaSeleccionada'))

  // Its pallets too: one of them may be on its way onto the line.
  const subjects = (): Subject[] => [
    `partida:${partida.value?.Id}`,
    ...(partida.value?.Existencias ?? []).map(
      ({ IdUnidadLogistica }) => `pale:${IdUnidadLogistica}` as const,
    ),
  ]
  const erp: ErpCall = useErpCall({ subject: subjects, reload: CargarExistenciasPorIdentificadorDePartida })

  async function CargarExistenciasPorIdentificadorDePartida() {
    if (!partida.value) return
    const { Id } = partida.value
    const loaded = await erp.readAction(() => callObteneElementoDeProduccionPorIdPartida(Id, true), {
      preloader: t('production.dump.batchDetails.loadingData.preloaderText'),
      latest: 'partida',
    })
    if (loaded) partida.value = loaded
  }

  async function VolcadoTotalMercancia() {
    const ids = requireIds()
    if (!ids || !partida.value) return
    const { Id, Serie, Numero } = partida.value
    const done = await erp.writeAction(
      () => callVolcarPartidaCompleta(ids.idPunto, Id).finally(announceMovimiento),
      {
        what: t('production.dump.batchDetails.dump.whole', { number: numberOf({ Serie, Numero }) }),
        preloader: t('production.dump.batchDetails.dump.preloaderText'),
        reload() {},
      },
    )
    if (done) BkNotification.Toast(t('production.dump.batchDetails.dump.successToastText'), 4000)
    // A part of the batch may be on the line even after a refusal.
    onAttempted()
  }

  async function VerDetalle({ IdUnidadLogistica = 0 }: Existencia) {
    const reply = await erp.readReply(
      () => callObteneElementoDeProduccionPorIdArticuloNumeroSerie(IdUnidadLogistica),
      {
        preloader: t('production.dump.batchDetails.get.preloaderText'),
        latest: 'unidad',
      },
    )
    if (reply?.Valor === false) alertRefusal(reply)
    else if (reply?.UnidadContenedora) await openUnidadDump(reply.UnidadContenedora)
  }

  void CargarExistenciasPorIdentificadorDePartida()
  ComprobarVolcadoSinConfirmacion(VolcadoTotalMercancia)

  return { partida, VolcadoTotalMercancia, VerDetalle }
}
