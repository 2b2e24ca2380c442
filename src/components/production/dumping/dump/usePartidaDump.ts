import type { ConId } from '@tillora/common/entidad'
import type { Existencia } from '@tillora/common/traceability/pale'
import type { Partida } from '@tillora/common/traceability/partida'
import { shallowRef } from 'vue'
import { alertRefusal, useErpCall, type ErpCall, type ErpSteps, type Subject } from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { t } from '@/js/i18n'
import {
  callObteneElementoDeProduccionPorIdArticuloNumeroSerie,
  callObteneElementoDeProduccionPorIdPartida,
} from '@/js/services/traceability/volcado/lectura'
import { callVolcarPartidaCompleta } from '@/js/services/traceability/volcado/volcado'
import { joinNames } from '@/js/utils/joinNames'
import { announceMovimiento } from '../dumpEvents'
import { takeDumpPlace } from '../dumpPlace'
import { numberOf } from '../dumpTexts'
import { ComprobarVolcadoSinConfirmacion, takeSelection, useDumpNavigation } from '../useDumpNavigation'

/** Also the pallets that only `others` has: they have left. */
function envasesByPale(existencias: Existencia[], others: Existencia[]) {
  const nameOf = ({ NumeroSerie }: Existencia) => `${t('common.pallet')} ${NumeroSerie}`
  const envases = Object.fromEntries(others.map(existencia => [nameOf(existencia), 0]))
  for (const existencia of existencias)
    envases[nameOf(existencia)] = (envases[nameOf(existencia)] ?? 0) + (existencia.Cajas ?? 0)
  return envases
}

/** The whole batch: no checks, and no link to order lines. `onAttempted` follows whatever the ERP answers. */
export function usePartidaDump(onAttempted: () => void) {
  const { requireIds } = takeDumpPlace()
  const { openUnidadDump } = useDumpNavigation()
  const partida = shallowRef<(ConId & Partial<Partida>) | null>(takeSelection('partidaSeleccionada'))

  // The batch's pallets too: one of them may be on its way onto the line.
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

  /** The ERP takes every pallet that the batch has by then, also one that came to it after the screen. */
  const isAsShown = async (steps: ErpSteps, shown: ConId & Partial<Partida>) =>
    !shown.Existencias ||
    !!(await steps.onNow({
      read: () => steps.readAction(() => callObteneElementoDeProduccionPorIdPartida(shown.Id, true)),
      shown,
      judgedBy: ({ Existencias = [] }) => envasesByPale(Existencias, shown.Existencias ?? []),
    }))

  async function VolcadoTotalMercancia() {
    const ids = requireIds()
    if (!ids || !partida.value) return
    const shown = partida.value
    const number = numberOf(shown)
    const wasSent = await erp.operation(
      async steps => {
        if (!(await isAsShown(steps, shown))) return false
        const done = await steps.writeAction(
          () => callVolcarPartidaCompleta(ids.idPunto, shown.Id).finally(announceMovimiento),
          { preloader: t('production.dump.batchDetails.dump.preloaderText') },
        )
        return !!done || undefined
      },
      { what: t('production.dump.batchDetails.dump.whole', { number }), reload() {} },
    )
    if (wasSent)
      BkNotification.Toast(joinNames(t('production.dump.batchDetails.dump.successToastText'), number), 4000)
    // A part of the batch may be on the line even after a refusal.
    if (wasSent !== false) onAttempted()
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
