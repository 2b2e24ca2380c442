/*
 * Lists what can be recovered of one pallet at the current point and books all of it back in a
 * single request. The given unit is copied into a ref of its own, which the loader reads and may
 * complete with a serial number. A full recovery reads the list afresh, sends what is still there
 * of the elements on screen, takes over the unit from the reply and lets the host know. Recoveries
 * made in the batch view reload the list through the event bus.
 */
import { findRecord } from '@tillora/common/entidad'
import { cargaLegibleDe } from '@tillora/common/respuesta'
import type { UnidadSeleccionada } from '@tillora/common/traceability/pale'
import { idPartidaDe, type ElementoRecuperable } from '@tillora/common/traceability/volcado'
import { shallowRef, watch } from 'vue'
import { useBusEvent } from '@/composables/useBusEvent'
import { alertRefusal, useErpCall } from '@/composables/useErpCall'
import { useLoadedList } from '@/composables/useLoadedList'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { t } from '@/js/i18n'
import {
  callObtenerElementosRecuperablesArticuloNumeroSerie,
  callRecuperarMercanciaVolcadaDeUnidadLogistica,
} from '@/js/services/traceability/volcado/recuperacion'
import { joinNames } from '@/js/utils/joinNames'
import { announcingEnd } from '../dumpEvents'
import { takeDumpPlace } from '../dumpPlace'

/**
 * Only an exact 0 is left out; an element whose count is missing stays in the list.
 */
const hasEnvases = ({ CantidadEnvases }: ElementoRecuperable) => CantidadEnvases !== 0

/** `onAnswered` follows a refusal too. */
export function useUnidadRecovery(
  given: () => UnidadSeleccionada | null | undefined,
  onAnswered: () => void,
) {
  const { punto, requireIds } = takeDumpPlace()
  const unidad = shallowRef<UnidadSeleccionada>()
  const { rows: elementos, reload } = useLoadedList(async ({ readAction }, options) => {
    // Held across the request, so that the unit completed below is built from the one that was
    // asked for.
    const shown = unidad.value
    if (!shown || !punto) return null
    const call = () => callObtenerElementosRecuperablesArticuloNumeroSerie(punto.Id, shown.Id)
    const preloader = t('production.dump.retrieve.view.get.preloaderText')
    const found = await readAction(call, { ...options, preloader })
    const first = found?.[0]
    // Only the first element is looked at. The unit is replaced, not altered, because a shallowRef
    // notices nothing but a new value.
    if (first?.TipoEntidadVolcada === 'NumeroSerie')
      unidad.value = { ...shown, NumeroSerie: first.NumeroSerie ?? shown.NumeroSerie }
    // Keeps null and undefined apart for useLoadedList, where filtering alone would turn both into
    // undefined.
    return found?.filter(hasEnvases) ?? found
  })
  const erp = useErpCall({ subject: () => unidad.value && `pale:${unidad.value.Id}`, reload })

  async function RecuperarTodaLaMercanciaDeUnidadLogistica() {
    const ids = requireIds()
    const shown = elementos.value
    // The rows can also be a string instead of a list; there is nothing to recover from then, nor
    // from an empty list.
    if (!ids || !punto || !unidad.value || typeof shown === 'string' || !shown.length) return
    const { Id, NumeroSerie } = unidad.value
    const callElementos = () => callObtenerElementosRecuperablesArticuloNumeroSerie(punto.Id, Id)
    /** What a colleague has dumped since stays on the line. */
    const leftOf = (now: ElementoRecuperable[]) =>
      now.filter(hasEnvases).filter(({ Id }) => findRecord(shown, { Id }))
    const reply = await erp.operation(
      async steps => {
        // Reads again before writing, as the list on screen may be old. If dumps 1 and 2 were
        // shown and the ERP now has 2 and 3, only 2 is sent. If none of those shown is left, the
        // objection is raised.
        const now = await steps.onNow({
          read: () => steps.readAction(callElementos),
          objection: now =>
            !leftOf(now).length && t('production.dump.retrieve.view.logisticUnit.list.noStock'),
        })
        if (!now) return
        const items = leftOf(now).map(elemento => ({
          IdPartidaRecuperar: idPartidaDe(elemento),
          IdColaVolcadoRecuperar: elemento.Id,
          CantidadCajasRecuperar: elemento.CantidadEnvases,
        }))
        return steps.writeReply(
          () =>
            announcingEnd(
              callRecuperarMercanciaVolcadaDeUnidadLogistica(ids.idLinea, ids.idPunto, NumeroSerie, items),
            ),
          {
            preloader: t('production.dump.retrieve.view.retrieveEverything.preloaderText'),
            // A read that gives undefined settles nothing, so the outcome stays open. A null
            // answer counts as an empty pallet.
            async look() {
              const now = await steps.readAction(callElementos, { background: true })
              return now === undefined ? undefined : !now?.some(hasEnvases)
            },
          },
        )
      },
      { what: t('production.dump.retrieve.view.retrieveEverything.what', { serialNumber: NumeroSerie }) },
    )
    // With no reply the host is not called, and the unit stays as it was.
    if (!reply) return
    if (reply.Valor) {
      // The reply may carry the unit in its new state. If none can be read from it, the present
      // one stays.
      unidad.value = cargaLegibleDe(reply) ?? unidad.value
      BkNotification.Toast(
        joinNames(t('production.dump.retrieve.view.retrieveEverything.successToastText'), NumeroSerie),
      )
    } else alertRefusal(reply)
    onAnswered()
  }

  watch(
    given,
    next => {
      // When the given unit becomes empty, the last one and its elements stay.
      if (!next) return
      // Must come before the reload, whose loader takes the unit from this ref.
      unidad.value = next
      void reload()
    },
    { immediate: true },
  )
  useBusEvent('frmRecuperarMercanciaVolcadaVistaPartida_movimientoRealizado', reload)

  return { unidad, elementos, reload, RecuperarTodaLaMercanciaDeUnidadLogistica }
}
