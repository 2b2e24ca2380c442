import type { ConId } from '@tillora/common/entidad'
import { cargaLegibleDe, type Respuesta } from '@tillora/common/respuesta'
import type { DatosMovimientoPicking, ResultadoPicking } from '@tillora/common/traceability/picking'
import { useParamRef } from '@tillora/params'
import { useSettingRef } from '@tillora/settings'
import { ref, type Ref } from 'vue'
import { forgetUnconfirmed, type ErpCall } from '@/composables/useErpCall'
import { askDialog, BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { t } from '@/js/i18n'
import { callGuardarTraspasosYReprocesadosPicking } from '@/js/services/traceability/picking'
import { canReplan, infoPickingOf, summaryOf } from './infoPicking'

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

const tellNotPosted = (error?: string) =>
  BkNotification.Failure(
    error
      ? t('commercialization.picking.reservations.processMovements.notEmptyErrors', { error })
      : t('commercialization.picking.reservations.processMovements.emptyErrors'),
  )

function tellRefusal(reply: Respuesta<ResultadoPicking[]>) {
  const [first] = resultsOf(reply)
  tellNotPosted(first?.Mensaje ?? first?.mensaje)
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

/** The movements that wait in a reservations panel, and their posting in one request. */
export function usePendingMovements({ erp, pending, linea, reload }: Panel) {
  const key = () => `picking:${linea().Id}`
  const isPosting = ref(false)

  function takeOut(isGone: (movement: DatosMovimientoPicking) => boolean) {
    pending.value = pending.value.filter(movement => !isGone(movement))
  }

  /** The user gives these up, having seen what the ERP holds. */
  function drop(movements = pending.value) {
    if (movements.length === pending.value.length) forgetUnconfirmed(key())
    takeOut(movement => movements.includes(movement))
  }

  const post = () =>
    erp.operation(async steps => {
      const movements = pending.value
      const postedFor = linea()
      if (!movements.length) return
      const replanQuantity = await decideReplan(canReplan(movements, postedFor.Id))
      if (replanQuantity === undefined) return

      const records = movements.flatMap(movement => infoPickingOf(movement, postedFor))
      const summaries = movements.map(summaryOf)
      isPosting.value = true
      const reply = await steps.writeAction(
        () => callGuardarTraspasosYReprocesadosPicking(replanQuantity, records),
        {
          preloader: postedFor.Id
            ? t('commercialization.info.makingReservations')
            : t('commercialization.picking.reservations.generatePallet.preloaderText'),
          backText: '',
          onRefused: tellRefusal,
          tellFailure: () => tellNotPosted(),
          askBeforeRepeat: {
            key: key(),
            what: summaries.join('\n'),
            sent: summaries,
            onAlreadyDone(sent) {
              takeOut(movement => sent.includes(summaryOf(movement)))
              return reload()
            },
          },
        },
      )
      isPosting.value = false
      if (!reply) return

      takeOut(movement => movements.includes(movement))
      BkNotification.Toast(t('commercialization.picking.reservations.processMovements.success'))
      if (!postedFor.Id) tellNewPales(reply)
      void reload()
    })

  return { post, drop, isPosting }
}
