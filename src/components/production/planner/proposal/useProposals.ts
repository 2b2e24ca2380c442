import type { Planification, PlanningRequest } from '@tillora/common/production/planificador'
import { openWrites, toastConnectionFailed, type ErpSteps } from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { watchSession } from '@/js/common/session'
import { t } from '@/js/i18n'
import { DEFAULT_PLANIFICATION_MODEL, getCriteria } from '@/js/productionPlanner/criteria'
import { assignedLineOf } from '@/js/productionPlanner/views'
import { callProposePlanningOrders } from '@/js/services/production/planner/planifications'
import { useProductionPlannerStore } from '@/js/stores/productionPlanner'
import { useProductionPlannerCriteriaStore } from '@/js/stores/productionPlannerCriteria'
import { usePlannerErp } from '../plannerErp'
import { getPlanificationTitle } from '../plannerFormatters'
import { planPallets } from '../planning/planningCalls'
import { callPending, frozen, useProductionPlanner } from '../useProductionPlanner'

function planProposal(erp: ErpSteps, proposal: Planification, current: number, total: number) {
  const title = getPlanificationTitle(proposal)
  const to = {
    productionLineId: assignedLineOf(proposal)?.Id ?? 0,
    palletizingPointId: proposal.PuntoPaletizado?.Id ?? 0,
  }
  return planPallets(erp, proposal, to, proposal.CantidadPalet, {
    preloader: t('planner.proposal.planning', { title, current, total }),
    done: t('planner.proposal.planned', { title }),
    failed: t('planner.proposal.notPlanned', { title }),
  })
}

/** Asking the ERP for a proposal, and confirming or dropping it. */
export function useProposals() {
  const store = useProductionPlannerStore()
  const criteria = useProductionPlannerCriteriaStore()
  const { erp } = usePlannerErp()
  const { refreshPlanifications, fetchLinesForProposedPlanifications, dropOvertakenProposals } =
    useProductionPlanner()

  const planningRequest = (): PlanningRequest => ({
    ProductionLines: store.filteredLinesPlanifications,
    PlanningOrders: store.selectedPendingPlanifications,
    Criteria: getCriteria(criteria.filterSettings.enabled, criteria.selectedValues),
    Model: criteria.selectedValues.model?.id || DEFAULT_PLANIFICATION_MODEL.id,
    UseHistoricalDataForPerformanceCalculations: store.useHistoricalDataForYieldsCalculation,
  })

  /** It writes nothing, but what is planned by hand while it waits would be proposed again. */
  const proposePlanification = () =>
    erp.operation(async steps => {
      const tellFailure = (reason?: string | null) =>
        BkNotification.Failure(reason || t('planner.proposal.failed'))
      const request = planningRequest()
      store.isLoadingProposedPlanifications = true
      const reply = await steps.readReply(() => callProposePlanningOrders(request), {
        preloader: t('planner.proposal.proposing'),
        tellFailure: () => tellFailure(),
      })
      store.isLoadingProposedPlanifications = false
      if (!reply) return
      if (!reply.Valor || !reply.Tag) return tellFailure(reply.Mensaje)

      const { SuccessfulPlans, FailedPlans } = reply.Tag
      if (SuccessfulPlans) store.proposedPlanifications = frozen(SuccessfulPlans)
      if (!SuccessfulPlans || !FailedPlans) return tellFailure()
      store.failedProposedPlanifications = frozen(FailedPlans)
    })

  /** Before it is sent: what a reload then finds is meant for the others. */
  function takeOff(proposal: Planification) {
    const isOther = ({ Id }: Planification) => Id !== proposal.Id
    store.proposedPlanifications = store.proposedPlanifications.filter(one => one !== proposal)
    store.unfilteredPendingPlanifications = store.unfilteredPendingPlanifications.filter(isOther)
    store.dividedPendingPlanifications = store.dividedPendingPlanifications.filter(isOther)
  }

  /** A planning without an answer would be asked about as if it were the next one of its order line. */
  function dropOthersInDoubt({ LineaPedidoVenta: orderLine }: Planification) {
    if (orderLine && openWrites('planificar', `planificacion:${orderLine.Id}`).length)
      store.proposedPlanifications = store.proposedPlanifications.filter(
        ({ LineaPedidoVenta }) => LineaPedidoVenta?.Id !== orderLine.Id,
      )
  }

  const confirmProposals = () =>
    erp.operation(async steps => {
      const isSameSession = watchSession()
      const pending = await steps.read(callPending, {
        preloader: t('planner.refreshing'),
        tellFailure: toastConnectionFailed,
      })
      if (!pending) return
      dropOvertakenProposals(pending)
      const proposals = store.proposedPlanifications
      const total = proposals.length
      let planned = 0
      let isUnsure = false
      for (const [index, proposal] of proposals.entries()) {
        // Dropped after a lost reply.
        if (!store.proposedPlanifications.includes(proposal)) continue
        takeOff(proposal)
        const outcome = await planProposal(steps, proposal, index + 1, total)
        // A lost token keeps the store, but not what is left of the confirmation.
        if (!isSameSession()) return void (store.proposedPlanifications = [])
        if (outcome === 'done') planned++
        else dropOthersInDoubt(proposal)
        isUnsure ||= outcome === 'unknown'
      }

      const counts = { planned, total }
      if (isUnsure) BkNotification.Failure(t('planner.proposal.unanswered', counts))
      else if (planned < total) BkNotification.Failure(t('planner.proposal.notAllPlanned', counts))
      else if (total) BkNotification.Toast(t('planner.proposal.allPlanned', counts))
      await refreshPlanifications()
    })

  const restoreProposals = () =>
    erp.operation(async steps => {
      await steps.read(fetchLinesForProposedPlanifications, { preloader: t('planner.proposal.restoring') })
      store.proposedPlanifications = []
      store.failedProposedPlanifications = []
    })

  return { proposePlanification, confirmProposals, restoreProposals, refreshPlanifications }
}
