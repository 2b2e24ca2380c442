/*
 * Posts the movements waiting in a panel as one request and takes them off the list once that is
 * done. `post` first settles whether quantities are replanned, then checks the goods again and
 * removes reservations of other orders, and last sends the records. That order matters: the
 * question comes before anything is written, and a failed check or removal stops the posting. The
 * list itself belongs to the caller and is changed through `pending`.
 */
import { sameRecord, type ConId } from '@tillora/common/entidad'
import { cargaLegibleDe, type Respuesta } from '@tillora/common/respuesta'
import type { LineaPedidoVenta } from '@tillora/common/traceability/pedido'
import type { ReservaEliminar, ResultadoPicking } from '@tillora/common/traceability/picking'
import { useParamRef } from '@tillora/params'
import { useSettingRef } from '@tillora/settings'
import type { Ref } from 'vue'
import { asTold } from '@/components/common/salesOrderLines/useLineasPedidoVenta'
import type { ErpCall, ErpSteps } from '@/composables/useErpCall'
import { askDialog, BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { t } from '@/js/i18n'
import { callGuardarTraspasosYReprocesadosPicking } from '@/js/services/traceability/picking'
import { joinNames } from '@/js/utils/joinNames'
import { estadoNow, RemoveReservationPale } from '../reading/paleChecks'
import { summaryOf, type PendingMovement } from '../palletizing/movement'
import { canReplan, infoPickingOf, pickingSubject } from './infoPicking'

const NAMED_MS = 5000

interface Panel {
  erp: ErpCall
  pending: Ref<PendingMovement[]>
  /** Without an order the line's `Id` is 0. */
  linea: () => LineaPedidoVenta | { Id: 0 }
  reload: () => Promise<unknown>
}

/**
 * Brings the results to one shape: a plain string such as 'x' becomes { Mensaje: 'x' }. Anything
 * other than a list counts as no results.
 */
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

/**
 * Tells the first result's message, under either spelling of its key. The reply's own `Mensaje` is
 * used when there is no readable content; with neither, the general text is shown.
 */
function tellRefusal(reply: Respuesta<ResultadoPicking[]>) {
  const [first] = resultsOf(reply)
  const plainText = cargaLegibleDe(reply) ? undefined : reply.Mensaje
  tellNotPosted(first?.Mensaje ?? first?.mensaje ?? plainText)
}

function tellNewPales(reply: Respuesta<ResultadoPicking[]>) {
  const serialNumbers = resultsOf(reply)
    .flatMap(result => result?.Tag?.NumeroSerie || [])
    .join(', ')
  // Results without a serial number add nothing to the text, so there may be nothing to tell.
  if (!serialNumbers) return
  const text = t('commercialization.picking.reservations.processMovements.palletsGenerated', {
    serialNumbers,
  })
  BkNotification.Toast(text, NAMED_MS)
}

/** Undefined when the question is closed without an answer. */
async function decideReplan(isPossible: boolean) {
  // False means posting without replanning, and no question is asked.
  if (!isPossible || !useParamRef('ReplanificarCantidadPaleTraspasadoOReprocesado').value) return false
  if (useSettingRef('Picking.ReplanificarCantidadPaleTraspasadoOReprocesadoAutomaticamente').value)
    return true
  const pressed = await askDialog({
    title: '',
    text: t('commercialization.picking.info.doYouWantToReplan'),
    buttons: [{ text: t('common.no') }, { text: t('common.yes'), look: 'main' }],
  })
  // The answer is the button's position: 0 is no, 1 is yes. Undefined is kept apart from no,
  // because it makes `post` stop.
  return pressed === undefined ? undefined : pressed === 1
}

/**
 * What one posting needs. It goes along with the operation as data, and both `callPost` and
 * `takeOut` work from it instead of from the panel's current state.
 */
interface Sent {
  movements: PendingMovement[]
  linea: ConId
  replanQuantity: boolean
}

/**
 * A transfer gives one record for each row of goods and a reprocessing a single one; the records
 * of all movements are put into one flat list.
 */
const callPost = ({ movements, linea, replanQuantity }: Sent) =>
  callGuardarTraspasosYReprocesadosPicking(
    replanQuantity,
    movements.flatMap(movement => infoPickingOf(movement, linea)),
  )

/** The movements that wait in a reservations panel, and their posting in one request. */
export function usePendingMovements({ erp, pending, linea, reload }: Panel) {
  function drop(movement: PendingMovement) {
    pending.value = pending.value.filter(other => other !== movement)
  }

  // Compares by `entry` and not by object, so it also works when `sent` holds copies. Movements
  // added since the posting began stay in the list.
  function takeOut({ movements }: Sent) {
    const posted = movements.map(({ entry }) => entry)
    pending.value = pending.value.filter(({ entry }) => !posted.includes(entry))
    void reload()
  }

  /** Reservations for other orders were asked about when the pallets were read. They go now, once for each pallet. */
  async function freeGoods(steps: ErpSteps<true>, movements: PendingMovement[], pedido?: LineaPedidoVenta) {
    const goods = movements.flatMap(({ Mercancia }) => Mercancia)
    // Has the same order as `goods`, so the index in the loop below finds the state of each
    // pallet.
    const estados = await Promise.all(goods.map(pale => estadoNow(steps, pale, pedido)))
    // All pallets are checked before the first reservation is removed, so an objection to one
    // leaves the others untouched.
    if (estados.includes(undefined)) return false
    for (const [index, pale] of goods.entries()) {
      const isForPale = ({ UnidadContenedora }: ReservaEliminar) => sameRecord(UnidadContenedora, pale)
      const reserva = movements.flatMap(({ reservas }) => reservas).find(isForPale)
      // An earlier try, or another tablet, may have removed it.
      if (!reserva || !estados[index]?.inOtherPedido) continue
      // Stops at the first failure. Reservations removed before it stay removed.
      if (!(await RemoveReservationPale(steps, reserva, pale))) return false
      // Forgets the removed reservation in all movements. Further rows of the same pallet then
      // find none, and a new try does not remove it again.
      for (const movement of movements)
        movement.reservas = movement.reservas.filter(other => !isForPale(other))
    }
    return true
  }

  async function post() {
    // `drop` and `takeOut` replace the list instead of changing it, so this one keeps the same
    // movements during the questions and calls below.
    const movements = pending.value
    const picked = linea()
    const { Id } = picked
    // A line without an order is just { Id: 0 }. With no order to compare, a reservation for any
    // order counts as another order's.
    const pedido = 'PedidoVenta' in picked ? picked : undefined
    if (!movements.length) return
    const replanQuantity = await decideReplan(canReplan(movements, Id))
    // The question was closed, so nothing is sent and the movements go on waiting.
    if (replanQuantity === undefined) return

    const what = movements.map(summaryOf).join('\n')
    const reply = await erp.operation(
      async (steps, sent) => {
        // False ends the operation before the posting; the reason has been told by the step that
        // failed.
        if (!(await freeGoods(steps, movements, pedido))) return false
        return steps.writeAction(() => callPost(sent), {
          preloader: Id
            ? t('commercialization.info.makingReservations')
            : t('commercialization.picking.reservations.generatePallet.preloaderText'),
          onRefused: tellRefusal,
          // A call that fails brings no reply to quote, so the general text is shown.
          tellFailure: () => tellNotPosted(),
        })
      },
      {
        subject: pickingSubject(Id),
        counts: {
          as: 'picking',
          what,
          sent: { movements, linea: pedido ? asTold(pedido) : { Id }, replanQuantity },
          entries: movements.map(({ entry }) => entry),
          onDone: takeOut,
        },
      },
    )
    if (!reply) return
    BkNotification.Toast(
      joinNames(t('commercialization.picking.reservations.processMovements.success'), ...what.split('\n')),
      NAMED_MS,
    )
    // Without an order, the serial numbers in the results are shown as well.
    if (!Id) tellNewPales(reply)
  }

  return { post, drop }
}
