import { cargaLegibleDe } from '@tillora/common/respuesta'
import type { UnidadSeleccionada } from '@tillora/common/traceability/pale'
import type { ElementoRecuperable } from '@tillora/common/traceability/volcado'
import { shallowRef, watch } from 'vue'
import { useBusEvent } from '@/composables/useBusEvent'
import { alertRefusal, useErpCall, type ErpCall } from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { t } from '@/js/i18n'
import {
  callObtenerElementosRecuperablesArticuloNumeroSerie,
  callRecuperarMercanciaVolcadaDeUnidadLogistica,
} from '@/js/services/traceability/volcado/recuperacion'
import { joinNames } from '@/js/utils/joinNames'
import { announceMovimiento } from '../dumpEvents'
import { takeDumpPlace } from '../dumpPlace'

/** `onAnswered` follows a refusal too. */
export function useUnidadRecovery(
  given: () => UnidadSeleccionada | null | undefined,
  onAnswered: () => void,
) {
  const { punto, requireIds } = takeDumpPlace()
  const unidad = shallowRef<UnidadSeleccionada>()
  /** Undefined until they are loaded, and null when they cannot be: earlier ones may have come back meanwhile. */
  const elementos = shallowRef<ElementoRecuperable[] | null>()
  const erp: ErpCall = useErpCall({ subject: () => unidad.value && `pale:${unidad.value.Id}`, reload: load })

  async function load() {
    const shown = unidad.value
    if (!shown || !punto) return
    const found = await erp.readAction(
      () => callObtenerElementosRecuperablesArticuloNumeroSerie(punto.Id, shown.Id),
      {
        preloader: t('production.dump.retrieve.view.get.preloaderText'),
        latest: 'elementos',
        tellFailure: () => (elementos.value = null),
        onRefused(refusal) {
          elementos.value = null
          alertRefusal(refusal)
        },
      },
    )
    if (found === undefined) return
    const [first] = found ?? []
    if (first?.TipoEntidadVolcada === 'NumeroSerie')
      unidad.value = { ...shown, NumeroSerie: first.NumeroSerie ?? shown.NumeroSerie }
    elementos.value = found?.filter(({ CantidadEnvases }) => CantidadEnvases !== 0) ?? []
  }

  async function RecuperarTodaLaMercanciaDeUnidadLogistica() {
    const ids = requireIds()
    if (!ids || !unidad.value || !elementos.value?.length) return
    const { NumeroSerie } = unidad.value
    const items = elementos.value.map(({ Id, Partida, CantidadEnvases }) => ({
      IdPartidaRecuperar: Partida.Id,
      IdColaVolcadoRecuperar: Id,
      CantidadCajasRecuperar: CantidadEnvases,
    }))
    const reply = await erp.writeReply(
      () =>
        callRecuperarMercanciaVolcadaDeUnidadLogistica(ids.idLinea, ids.idPunto, NumeroSerie, items).finally(
          announceMovimiento,
        ),
      {
        what: t('production.dump.retrieve.view.retrieveEverything.what', { serialNumber: NumeroSerie }),
        preloader: t('production.dump.retrieve.view.retrieveEverything.preloaderText'),
        reload: load,
      },
    )
    if (!reply) return
    if (reply.Valor) {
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
      if (!next) return
      unidad.value = next
      void load()
    },
    { immediate: true },
  )
  useBusEvent('frmRecuperarMercanciaVolcadaVistaPartida_movimientoRealizado', load)

  return { unidad, elementos, load, RecuperarTodaLaMercanciaDeUnidadLogistica }
}
