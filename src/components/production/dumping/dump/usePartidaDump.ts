import type { ConId } from '@tillora/common/entidad'
import { groupBy } from '@tillora/common/objects'
import type { Existencia } from '@tillora/common/traceability/pale'
import type { Partida } from '@tillora/common/traceability/partida'
import { shallowRef } from 'vue'
import {
  alertConnectionFailed,
  alertRefusal,
  Unsent,
  useErpCall,
  type ErpCall,
  type ErpSteps,
  type Subject,
} from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { t } from '@/js/i18n'
import {
  callObteneElementoDeProduccionPorIdArticuloNumeroSerie,
  callObteneElementoDeProduccionPorIdPartida,
} from '@/js/services/traceability/volcado/lectura'
import { callVolcarPartidaCompleta } from '@/js/services/traceability/volcado/volcado'
import { joinNames } from '@/js/utils/joinNames'
import { announcingEnd } from '../dumpEvents'
import { takeDumpPlace } from '../dumpPlace'
import { numberOf } from '../dumpTexts'
import { ComprobarVolcadoSinConfirmacion, takeSelection, useDumpNavigation } from '../useDumpNavigation'

/** Never fewer than `before`: what a colleague has dumped since is no reason to stop. */
function envasesByPale(existencias?: Existencia[] | null, before: Record<string, number> = {}) {
  const pales = groupBy(existencias ?? [], ({ NumeroSerie }) => `${t('common.pallet')} ${NumeroSerie}`)
  const now = [...pales].map(([pale, lines]) => {
    const envases = lines.reduce((sum, { Cajas }) => sum + (Cajas ?? 0), 0)
    return [pale, Math.max(envases, before[pale] ?? 0)]
  })
  return { ...before, ...Object.fromEntries(now) } as Record<string, number>
}

/** The whole batch: no checks, and no link to order lines. `onAttempted` follows whatever becomes of what was sent. */
export function usePartidaDump(onAttempted: () => void) {
  const { requireIds } = takeDumpPlace()
  const { openUnidadDump } = useDumpNavigation()
  const partida = shallowRef<(ConId & Partial<Partida>) | null>(takeSelection('partidaSeleccionada'))
  /** As it came by its id: by a code it may come without its stock lines. */
  let loaded: Partida | undefined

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
    const now = await erp.readAction(() => callObteneElementoDeProduccionPorIdPartida(Id, true), {
      preloader: t('production.dump.batchDetails.loadingData.preloaderText'),
      latest: 'partida',
    })
    if (now) partida.value = loaded = now
  }

  /** The ERP takes every pallet that the batch has by then, also one that came to it after the screen. */
  const holdsNothingNew = async (steps: ErpSteps, shown: ConId & Partial<Partida>) =>
    shown !== loaded ||
    !!(await steps.onNow({
      // A refusal shows nothing new: the ERP judges the dump.
      read: async () => {
        const call = () => callObteneElementoDeProduccionPorIdPartida(shown.Id, true)
        const now = await steps.readAction(call, { mayBeNone: true })
        return now === null ? shown : now
      },
      shown,
      judgedBy: ({ Existencias }) => envasesByPale(Existencias, envasesByPale(shown.Existencias)),
    }))

  async function VolcadoTotalMercancia() {
    const ids = requireIds()
    if (!ids || !partida.value) return
    const shown = partida.value
    const number = numberOf(shown)
    let isSent = false
    const done = await erp.operation(
      async steps => {
        if (!(await holdsNothingNew(steps, shown))) return
        isSent = true
        return steps.writeAction(() => announcingEnd(callVolcarPartidaCompleta(ids.idPunto, shown.Id)), {
          preloader: t('production.dump.batchDetails.dump.preloaderText'),
          tellFailure(error) {
            isSent = !(error instanceof Unsent)
            alertConnectionFailed(error)
          },
        })
      },
      { what: t('production.dump.batchDetails.dump.whole', { number }), reload() {} },
    )
    if (done)
      BkNotification.Toast(joinNames(t('production.dump.batchDetails.dump.successToastText'), number), 4000)
    // A part of the batch may be on the line even after a refusal.
    if (isSent) onAttempted()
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
