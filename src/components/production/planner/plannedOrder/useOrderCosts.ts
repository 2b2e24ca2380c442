/*
 * Starts, pauses, resumes or finishes the costs of a planned order. Each request ends in one
 * shared routine, which runs an ERP operation, lets the caller choose the action, writes it, and
 * then tells the result and reloads the line. Starting and resuming are confirmed before that
 * operation begins; stopping decides inside it, after checking the reservations, whether to pause
 * or to finish.
 */
import type { Planification } from '@tillora/common/production/planificador'
import { cargaLegibleDe } from '@tillora/common/respuesta'
import { byToast, tellNotSent, toastRefusal, type ErpSteps } from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { confirm } from '@/js/common/feedback/confirm'
import { t } from '@/js/i18n'
import { assignedLineOf } from '@/js/productionPlanner/views'
import {
  callComprobarSiTodosLosPalesYEnvasesDeLaLineaPedidoHanSidoReservadoAlPedido as callAreAllReserved,
  callDetenerCostesPedido,
  callIniciarCostesPedido,
  callPausarCostesPedido,
  callReanudarCostesPedido,
} from '@/js/services/traceability/gestionPedidos/costes'
import { joinNames } from '@/js/utils/joinNames'
import { bold } from '../orderLine/questions'
import { usePlannerErp } from '../plannerErp'
import { getPlanificationTitle } from '../plannerFormatters'
import { useProductionPlanner } from '../useProductionPlanner'

/**
 * The texts are translation keys, translated only when used, so they follow the language of that
 * moment.
 */
const ACTIONS = {
  start: {
    call: callIniciarCostesPedido,
    button: 'planner.costs.start.button',
    preloader: 'planner.costs.start.running',
    done: 'planner.costs.start.done',
    failed: 'planner.costs.start.failed',
  },
  finish: {
    call: callDetenerCostesPedido,
    button: 'planner.costs.finish.button',
    preloader: 'planner.costs.finish.running',
    done: 'planner.costs.finish.done',
    failed: 'planner.costs.finish.failed',
  },
  pause: {
    call: callPausarCostesPedido,
    button: 'planner.costs.pause.button',
    preloader: 'planner.costs.pause.running',
    done: 'planner.costs.pause.done',
    failed: 'planner.costs.pause.failed',
  },
  resume: {
    call: callReanudarCostesPedido,
    button: 'planner.costs.resume.button',
    preloader: 'planner.costs.resume.running',
    done: 'planner.costs.resume.done',
    failed: 'planner.costs.resume.failed',
  },
}

type Action = keyof typeof ACTIONS

/** `askPauseOrFinish`: when not all pallets are made. Nobody answers once the details are closed. */
export function useOrderCosts(
  planification: () => Planification,
  onDone: () => void,
  askPauseOrFinish: () => Promise<'pause' | 'finish' | undefined> | undefined,
) {
  const { erp } = usePlannerErp()
  const { fetchLinesPlanifications } = useProductionPlanner()

  /** `choose` may check and ask first which action it is to be. */
  async function changeCosts(
    name: string,
    failed: string,
    choose: (steps: ErpSteps, what: string, partId: number) => Promise<Action | undefined>,
  ) {
    // The order is read at the time of the tap. Its ids and title are kept from here on, so the
    // write, the toast and the reload all concern the same order.
    const order = planification()
    const [partId, lineId] = [order.ParteProduccion?.ParteProduccionReal?.Id, assignedLineOf(order)?.Id]
    // No action is chosen yet, so the failure text is the caller's; after the choice, that of the
    // action is used.
    if (!partId || !lineId) return BkNotification.Failure(t(failed))
    const title = getPlanificationTitle(order)
    const what = joinNames(t(name), title)
    const action = await erp.operation(
      async steps => {
        // Without an action nothing is written. Whoever chose has already told the operator why,
        // where there was something to tell.
        const action = await choose(steps, what, partId)
        if (!action) return
        const { call, button, preloader, failed } = ACTIONS[action]
        const isChanged = await steps.writeAction(() => call(partId, lineId), {
          what: joinNames(t(button), title),
          preloader: t(preloader),
          ...byToast(t(failed)),
        })
        // The action itself is the result, because the toast below needs to know which one was
        // carried out.
        return isChanged && action
      },
      { what },
    )
    if (!action) return
    BkNotification.Toast(joinNames(t(ACTIONS[action].done), title))
    // The caller hears of the success before the line is fetched, and does not wait for that
    // reading.
    onDone()
    await fetchLinesPlanifications([lineId])
  }

  // The confirmation comes first, so no ERP operation is open while the operator thinks; the
  // choice then just returns the given action.
  async function askFor(action: 'start' | 'resume', title: string, question: string) {
    const order = bold(getPlanificationTitle(planification()))
    if (await confirm({ title: t(title), markup: t(question, { order }) }))
      await changeCosts(title, ACTIONS[action].failed, async () => action)
  }

  // If everything is reserved the costs are paused without a question; otherwise the operator
  // picks between pausing and finishing.
  const handleStoppingOrderCosts = () =>
    changeCosts('planner.costs.stop', 'planner.costs.reservationsFailed', async (steps, what, partId) => {
      const tellFailure = () => BkNotification.Failure(t('planner.costs.reservationsFailed'))
      const orderLineId = planification().LineaPedidoVenta?.Id
      // `void` turns the telling into undefined, which means no action to changeCosts.
      if (!orderLineId) return void tellFailure()
      const reply = await steps.readReply(() => callAreAllReserved(partId, orderLineId), {
        preloader: t('planner.costs.checkingReservations'),
        tellFailure,
      })
      // A missing reply has been dealt with by readReply, through the tellFailure it was given.
      if (!reply) return
      // Null means that the reply holds no readable answer, which is not the same as a "no". With
      // a message it ends here; without one it goes on to the question, as a "no" does.
      const areAllReserved = cargaLegibleDe(reply)
      // "No" may come as a refusal, too. What is refused has its reason there.
      if (areAllReserved === null && reply.Mensaje)
        return void (reply.Valor ? tellFailure() : toastRefusal(reply))
      // The `??` looks at the promise, not at the answer: tellNotSent runs only when nobody could
      // be asked. An operator who closes the question without choosing gives a promise of
      // undefined, and nothing is told.
      return areAllReserved ? 'pause' : steps.ask(async () => askPauseOrFinish() ?? void tellNotSent(what))
    })

  return {
    askForStartOrderCosts: () =>
      askFor('start', 'planner.costs.start.button', 'planner.costs.start.question'),
    askForResumeOrderCosts: () =>
      askFor('resume', 'planner.costs.resume.button', 'planner.costs.resume.question'),
    handleStoppingOrderCosts,
  }
}
