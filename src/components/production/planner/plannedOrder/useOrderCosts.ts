import type { Planification } from '@tillora/common/production/planificador'
import { cargaDe } from '@tillora/common/respuesta'
import { BkNotification, ConfirmDialogQX } from '@/js/common/feedback/BKNotificationSupport'
import { t } from '@/js/i18n'
import { assignedLineOf } from '@/js/productionPlanner/views'
import {
  callComprobarSiTodosLosPalesYEnvasesDeLaLineaPedidoHanSidoReservadoAlPedido as callAreAllReserved,
  callDetenerCostesPedido,
  callIniciarCostesPedido,
  callPausarCostesPedido,
  callReanudarCostesPedido,
} from '@/js/services/traceability/gestionPedidos/costes'
import { bold } from '../orderLine/questions'
import { toasting, usePlannerErp } from '../plannerErp'
import { getPlanificationTitle } from '../plannerFormatters'
import { useProductionPlanner } from '../useProductionPlanner'

const ACTIONS = {
  start: {
    call: callIniciarCostesPedido,
    what: 'planner.costs.start.button',
    preloader: 'planner.costs.start.running',
    done: 'planner.costs.start.done',
    failed: 'planner.costs.start.failed',
  },
  finish: {
    call: callDetenerCostesPedido,
    what: 'planner.costs.finish.button',
    preloader: 'planner.costs.finish.running',
    done: 'planner.costs.finish.done',
    failed: 'planner.costs.finish.failed',
  },
  pause: {
    call: callPausarCostesPedido,
    what: 'planner.costs.pause.button',
    preloader: 'planner.costs.pause.running',
    done: 'planner.costs.pause.done',
    failed: 'planner.costs.pause.failed',
  },
  resume: {
    call: callReanudarCostesPedido,
    what: 'planner.costs.resume.button',
    preloader: 'planner.costs.resume.running',
    done: 'planner.costs.resume.done',
    failed: 'planner.costs.resume.failed',
  },
}

interface Listeners {
  onDone: () => void
  /** Not all pallets are made: the user chooses between a pause and the end. */
  onIncomplete: () => void
}

export function useOrderCosts(planification: () => Planification, { onDone, onIncomplete }: Listeners) {
  const { erp } = usePlannerErp()
  const { fetchLinesPlanifications } = useProductionPlanner()
  const realPartId = () => planification().ParteProduccion?.ParteProduccionReal?.Id

  async function handleOrderCosts(action: keyof typeof ACTIONS) {
    const { call, what, preloader, done, failed } = ACTIONS[action]
    const [partId, lineId] = [realPartId(), assignedLineOf(planification())?.Id]
    if (!partId || !lineId) return BkNotification.Failure(t(failed))
    const changed = await erp.writeAction(() => call(partId, lineId), {
      what: `${t(what)} · ${getPlanificationTitle(planification())}`,
      ...toasting({ preloader: t(preloader), failed: t(failed) }),
    })
    if (!changed) return
    BkNotification.Toast(t(done))
    onDone()
    await fetchLinesPlanifications([lineId])
  }

  async function askFor(action: 'start' | 'resume', title: string, question: string) {
    const order = bold(getPlanificationTitle(planification()))
    if (await ConfirmDialogQX(t(question, { order }), t(title))) await handleOrderCosts(action)
  }

  async function handleStoppingOrderCosts() {
    const [partId, orderLineId] = [realPartId(), planification().LineaPedidoVenta?.Id]
    if (!partId || !orderLineId) return BkNotification.Failure(t('planner.costs.reservationsFailed'))
    const areAllReserved = await erp.read(
      async () => !!cargaDe(await callAreAllReserved(partId, orderLineId)),
      {
        preloader: t('planner.costs.checkingReservations'),
        tellFailure: () => BkNotification.Failure(t('planner.costs.reservationsFailed')),
      },
    )
    if (areAllReserved) await handleOrderCosts('pause')
    else if (areAllReserved === false) onIncomplete()
  }

  return {
    askForStartOrderCosts: () =>
      askFor('start', 'planner.costs.start.button', 'planner.costs.start.question'),
    askForResumeOrderCosts: () =>
      askFor('resume', 'planner.costs.resume.button', 'planner.costs.resume.question'),
    handleStoppingOrderCosts,
    handleOrderCosts,
  }
}
