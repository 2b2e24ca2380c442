import type { ConId } from '@tillora/common/entidad'
import { alikeIn, without } from '@tillora/common/objects'
import { cargaLegibleDe, type Respuesta } from '@tillora/common/respuesta'
import type { DatosMovimientoPicking, ResultadoPicking } from '@tillora/common/traceability/picking'
import { useParamRef } from '@tillora/params'
import { useSettingRef } from '@tillora/settings'
import type { Ref } from 'vue'
import type { ErpCall } from '@/composables/useErpCall'
import { askDialog, BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { t } from '@/js/i18n'
import { callGuardarTraspasosYReprocesadosPicking } from '@/js/services/traceability/picking'
import { canReplan, infoPickingOf, pickingSubject, summaryOf } from './infoPicking'

const SERIAL_NUMBERS_MS = 5000

interface Panel {
  erp: ErpCall
  pending: Ref<DatosMovimientoPicking[]>
  /** Its `Id` is 0 without an order. */
  linea: () => ConId
  reload: () => Promise<unknown>
}

function resultsOf(reply: Respuesta<ResultadoPicking[]>) {
  const results = cargaLegibleDe(reply)
  return Array.isArray(results)
    ? results.map(result => (typeof result === 'string' ? { Mensaje: result } : result))
    : []
}

const tellNotPosted = (error?: string | null) =>
  BkNotification.Failure(
    error
      ? t('commercialization.picking.reservations.processMovements.notEmptyErrors', { error })
      : t('commercialization.picking.reservations.processMovements.emptyErrors'),
  )

function tellRefusal(reply: Respuesta<ResultadoPicking[]>) {
  const [first] = resultsOf(reply)
  const plainText = cargaLegibleDe(reply) ? undefined : reply.Mensaje
  tellNotPosted(first?.Mensaje ?? first?.mensaje ?? plainText)
}

function tellNewPales(reply: Respuesta<ResultadoPicking[]>) {
  const serialNumbers = resultsOf(reply)
    .flatMap(result => result?.Tag?.NumeroSerie || [])
    .join(', ')
  if (!serialNumbers) return
  const text = t('commercialization.picking.reservations.processMovements.palletsGenerated', {
    serialNumbers,
  })
  BkNotification.Toast(text, SERIAL_NUMBERS_MS)
}

/** Undefined when the question is closed without an answer. */
async function decideReplan(isPossible: boolean) {
  if (!isPossible || !useParamRef('ReplanificarCantidadPaleTraspasadoOReprocesado').value) return false
  if (useSettingRef('Picking.ReplanificarCantidadPaleTraspasadoOReprocesadoAutomaticamente').value)
    return true
  const pressed = await askDialog({
    title: '',
    text: t('commercialization.picking.info.doYouWantToReplan'),
    buttons: [{ text: t('common.no') }, { text: t('common.yes'), look: 'main' }],
  })
  return pressed === undefined ? undefined : pressed === 1
}

interface Sent {
  movements: DatosMovimientoPicking[]
  linea: ConId
  replanQuantity: boolean
}

const callPost = ({ movements, linea, replanQuantity }: Sent) =>
  callGuardarTraspasosYReprocesadosPicking(
    replanQuantity,
    movements.flatMap(movement => infoPickingOf(movement, linea)),
  )

/** The movements that wait in a reservations panel, and their posting in one request. */
export function usePendingMovements({ erp, pending, linea, reload }: Panel) {
  function drop(movement: DatosMovimientoPicking) {
    pending.value = pending.value.filter(other => other !== movement)
  }

  function takeOut({ movements }: Sent) {
    pending.value = without(pending.value, movements, alikeIn(summaryOf))
    void reload()
  }

  const post = () =>
    erp.operation(async steps => {
      const movements = pending.value
      const { Id } = linea()
      if (!movements.length) return
      const replanQuantity = await decideReplan(canReplan(movements, Id))
      if (replanQuantity === undefined) return

      const reply = await steps.writeAction(callPost, {
        subject: pickingSubject(Id),
        preloader: Id
          ? t('commercialization.info.makingReservations')
          : t('commercialization.picking.reservations.generatePallet.preloaderText'),
        backText: '',
        onRefused: tellRefusal,
        tellFailure: () => tellNotPosted(),
        counts: {
          as: 'picking',
          what: movements.map(summaryOf).join('\n'),
          sent: { movements, linea: { Id }, replanQuantity },
          onDone: takeOut,
        },
      })
      if (!reply) return
      BkNotification.Toast(t('commercialization.picking.reservations.processMovements.success'))
      if (!Id) tellNewPales(reply)
    })

  return { post, drop }
}
