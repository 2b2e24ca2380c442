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

const hasEnvases = ({ CantidadEnvases }: ElementoRecuperable) => CantidadEnvases !== 0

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
    elementos.value = found?.filter(hasEnvases) ?? []
  }

  async function RecuperarTodaLaMercanciaDeUnidadLogistica() {
    const ids = requireIds()
    if (!ids || !punto || !unidad.value || !elementos.value?.length) return
    const { Id, NumeroSerie } = unidad.value
    const shown = elementos.value
    const reply = await erp.operation(
      async steps => {
        const now = await steps.onNow({
          read: () =>
            steps.readAction(() => callObtenerElementosRecuperablesArticuloNumeroSerie(punto.Id, Id)),
          shown,
          judgedBy: elementos => ({
            [t('common.packages')]: elementos.reduce((sum, { CantidadEnvases }) => sum + CantidadEnvases, 0),
          }),
        })
        if (!now) return
        const items = now.filter(hasEnvases).map(({ Id, Partida, CantidadEnvases }) => ({
          IdPartidaRecuperar: Partida.Id,
          IdColaVolcadoRecuperar: Id,
          CantidadCajasRecuperar: CantidadEnvases,
        }))
        return steps.writeReply(
          () =>
            callRecuperarMercanciaVolcadaDeUnidadLogistica(
              ids.idLinea,
              ids.idPunto,
              NumeroSerie,
              items,
            ).finally(announceMovimiento),
          {
            preloader: t('production.dump.retrieve.view.retrieveEverything.preloaderText'),
            async look() {
              await load()
              return elementos.value ? !elementos.value.length : undefined
            },
          },
        )
      },
      { what: t('production.dump.retrieve.view.retrieveEverything.what', { serialNumber: NumeroSerie }) },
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
