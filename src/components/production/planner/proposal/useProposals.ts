/*
 * Asks the ERP to propose a planning for the selected pending orders, keeps the reply in the
 * planner store, and then confirms the proposals one by one or drops them. Confirming first reads
 * the pending orders afresh and removes proposals that have been overtaken. Each remaining one is
 * then checked, taken out of the store and sent, in that order. The outcome of each write,
 * planned, refused or unanswered, feeds the pallet count for the next check and the message at the
 * end.
 */
import { sameRecord } from '@tillora/common/entidad'
import type { Planification, PlanningRequest } from '@tillora/common/production/planificador'
import { toastConnectionFailed, type ErpSteps } from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { watchSession } from '@/js/common/session'
import { connectivity } from '@/js/device/connectivity'
import { t } from '@/js/i18n'
import { DEFAULT_PLANIFICATION_MODEL, getCriteria } from '@/js/productionPlanner/criteria'
import { assignedLineOf } from '@/js/productionPlanner/views'
import { callProposePlanningOrders } from '@/js/services/production/planner/planifications'
import { useProductionPlannerStore } from '@/js/stores/productionPlanner'
import { useProductionPlannerCriteriaStore } from '@/js/stores/productionPlannerCriteria'
import { joinNames } from '@/js/utils/joinNames'
import { usePlannerErp } from '../plannerErp'
import { getPlanificationTitle } from '../plannerFormatters'
import { areSamePallets, palletsIn, palletsOfOrderLine } from '../planning/planificationParts'
import { callPlanPallets, countingOnce } from '../planning/planOrder'
import { knownRefusal, lookInPending, readStillPending } from '../planning/planningChecks'
import { namePallets } from '../planning/planningNames'
import { frozen, pendingCall, useProductionPlanner } from '../useProductionPlanner'

/** Undefined when there is no reply. */
async function planProposal(
  steps: ErpSteps<true>,
  proposal: Planification,
  count: { current: number; total: number },
  look: () => Promise<boolean | undefined>,
) {
  const title = getPlanificationTitle(proposal)
  // The target is where the proposal stands now, which may differ from where the ERP first put it.
  // A missing line or point is passed as 0.
  const to = {
    productionLineId: assignedLineOf(proposal)?.Id ?? 0,
    palletizingPointId: proposal.PuntoPaletizado?.Id ?? 0,
  }
  const failed = t('planner.proposal.notPlanned', { title })
  // A refusal that can be foreseen is given the shape of a reply without sending anything, so both
  // cases are told in the same way below.
  const reply = knownRefusal(proposal, to, proposal.CantidadPalet)
    ? { Valor: false, Mensaje: null }
    : await steps.writeReply(() => callPlanPallets(proposal, to, proposal.CantidadPalet), {
        what: namePallets(proposal, proposal.CantidadPalet, to),
        preloader: t('planner.proposal.planning', { title, ...count }),
        tellFailure: toastConnectionFailed,
        look,
      })
  if (reply?.Valor) BkNotification.Toast(t('planner.proposal.planned', { title }))
  else if (reply) BkNotification.Failure([failed, reply.Mensaje].filter(Boolean).join('. '))
  // Three outcomes: true for planned, false for refused, and undefined when it is not known. The
  // caller treats the last two differently.
  return reply?.Valor
}

/** Asking the ERP for a proposal, and confirming or dropping it. */
export function useProposals() {
  const store = useProductionPlannerStore()
  const criteria = useProductionPlannerCriteriaStore()
  const { erp } = usePlannerErp()
  const { refreshPlanifications, reloadColumns, fetchLinesForProposedPlanifications, dropProposals } =
    useProductionPlanner()

  // Reads the store at the moment of the call. The default model steps in while none is chosen.
  const planningRequest = (): PlanningRequest => ({
    ProductionLines: store.filteredLinesPlanifications,
    PlanningOrders: store.selectedPendingPlanifications,
    Criteria: getCriteria(criteria.filterSettings.enabled, criteria.selectedValues),
    Model: criteria.selectedValues.model?.id || DEFAULT_PLANIFICATION_MODEL.id,
    UseHistoricalDataForPerformanceCalculations: store.useHistoricalDataForYieldsCalculation,
  })

  async function proposePlanification() {
    const tellFailure = (reason?: string | null) =>
      BkNotification.Failure(reason || t('planner.proposal.failed'))
    const request = planningRequest()
    store.isLoadingProposedPlanifications = true
    const reply = await erp.readReply(() => callProposePlanningOrders(request), {
      preloader: t('planner.proposal.proposing'),
      // Called without an argument, so that nothing handed to the callback can pass for a reason
      // from the ERP, and the general text is shown.
      tellFailure: () => tellFailure(),
    })
    store.isLoadingProposedPlanifications = false
    if (!reply) return
    if (!reply.Valor || !reply.Tag) return tellFailure(reply.Mensaje)

    const { SuccessfulPlans, FailedPlans } = reply.Tag
    // The proposals are kept even if the list of failed ones is missing from the reply. The
    // failure is told in that case, and the former failed list stays.
    if (SuccessfulPlans) store.proposedPlanifications = frozen(SuccessfulPlans)
    if (!SuccessfulPlans || !FailedPlans) return tellFailure()
    store.failedProposedPlanifications = frozen(FailedPlans)
  }

  /** Before it is sent: what a reload then finds is meant for the others. */
  function takeOff(proposal: Planification) {
    // The proposals are compared by identity, since parts of one order at different points can
    // share an id. The two pending lists are filtered by id, so that no divided part of the order
    // stays behind.
    const isOther = ({ Id }: Planification) => Id !== proposal.Id
    store.proposedPlanifications = store.proposedPlanifications.filter(one => one !== proposal)
    store.unfilteredPendingPlanifications = store.unfilteredPendingPlanifications.filter(isOther)
    store.dividedPendingPlanifications = store.dividedPendingPlanifications.filter(isOther)
  }

  /**
   * Drops and names those whose pallets another tablet has planned meanwhile, or given a production order on another
   * line: there they would stay pending, and be planned twice.
   */
  function dropOvertaken(pending: Planification[]) {
    const { allPendingPlanifications: shown, proposedPlanifications: proposals } = store
    // A proposal is overtaken when fewer pallets are pending than were both shown and proposed.
    // With 10 shown and 6 proposed, 5 still pending gives 5 < min(10, 6) and drops it, while 7
    // pending leaves enough for all 6.
    const overtaken = proposals.filter(proposal => {
      const card = shown.find(
        one => one.Id === proposal.Id && sameRecord(one.LineaPedidoVenta, proposal.LineaPedidoVenta),
      )
      // The column may have loaded again since the proposal was made.
      const hasOrderElsewhere =
        !proposal.OrdenProduccion &&
        card?.OrdenProduccion &&
        assignedLineOf(card)?.Id !== assignedLineOf(proposal)?.Id
      if (hasOrderElsewhere) return true
      const count = (list: Planification[]) =>
        card ? palletsIn(list, card) : palletsOfOrderLine(list, proposal)
      return count(pending) < Math.min(count(shown), palletsOfOrderLine(proposals, proposal))
    })
    // With their parts that were moved to another point.
    dropProposals(proposals.filter(one => overtaken.some(other => areSamePallets(one, other))))
    // A set, because several parts of one order have the same title and are to be named once.
    const titles = new Set(overtaken.map(getPlanificationTitle))
    return titles.size > 0 && t('common.onNow.changed', { changes: [...titles].join(', ') })
  }

  /**
   * It stops at the first one that another tablet has planned: if that confirms the same orders, the two would soon go
   * side by side, and plan each of them twice. It also stops without a network. What is left stays proposed.
   */
  async function confirmProposals() {
    // Both are created before the first wait, so they belong to the warehouse, day and session in
    // which the button was tapped.
    const [callPending, isSameSession] = [pendingCall(), watchSession()]
    const tapped = store.proposedPlanifications
    const titles = new Set(tapped.map(getPlanificationTitle))
    const result = await erp.operation(
      async steps => {
        const shown = await steps.onNow({
          what: t('planner.actions.confirm'),
          read: () =>
            steps.read(callPending, {
              preloader: t('planner.refreshing'),
              tellFailure: toastConnectionFailed,
            }),
          objection: dropOvertaken,
        })
        if (!shown) return
        let pending: Planification[] | false | undefined = shown
        // Read only after the check, which may have dropped some, so that the total counts what is
        // really about to be sent. Taking one off replaces the array in the store, and this loop
        // goes on over its own.
        const proposals = store.proposedPlanifications
        const sent: Planification[] = []
        const whole = { shown, count: palletsOfOrderLine }
        const total = proposals.length
        let planned = 0
        let isUnsure = false
        let isCutShort = false
        for (const [index, proposal] of proposals.entries()) {
          // After a lost reply the reload drops those whose pallets are gone. A sign-out drops all: that is told later.
          if (isSameSession() && !store.proposedPlanifications.includes(proposal)) continue
          // What must still be pending if nobody else has planned any of it. With 10 pallets shown
          // and 4 sent by this loop, 6 are needed.
          const needed = palletsOfOrderLine(shown, proposal) - palletsOfOrderLine(sent, proposal)
          // Noted before the read and asked again after it, so that a connection which fails or
          // returns in between still counts as a cut.
          const isOffline = !connectivity.isOnline()
          // The first has just been looked at.
          if (index) pending = await readStillPending(steps, proposal, callPending, needed, whole)
          // False ends the loop at once. Undefined ends it only without a network; otherwise this
          // proposal is skipped, stays proposed, and the next one gets its turn.
          isCutShort = pending === false || (!pending && (isOffline || !connectivity.isOnline()))
          if (isCutShort) break
          if (!pending) continue
          takeOff(proposal)
          const look = lookInPending(
            steps,
            proposal,
            callPending,
            pending,
            proposal.CantidadPalet,
            whole.count,
          )
          const isPlanned = await planProposal(steps, proposal, { current: index + 1, total }, look)
          // An unanswered one counts as sent, because its pallets may have been planned. Were it
          // left out, the next check of the same order line would expect too many pallets and
          // blame another tablet.
          if (isPlanned !== false) sent.push(proposal)
          if (isPlanned) planned++
          isUnsure ||= isPlanned === undefined
        }
        return { planned, total, isUnsure, isCutShort }
      },
      countingOnce(tapped, joinNames(t('planner.actions.confirm'), [...titles].join(', ')), 'planificar'),
    )
    if (!result) return
    const { planned, total, isUnsure, isCutShort } = result
    // Who has left the screen to it must not miss that it has stopped.
    const tell = BkNotification[isCutShort ? 'Alert' : 'Failure']
    // Uncertainty goes first: an unanswered proposal also makes the planned number smaller than
    // the total, and would otherwise be told as merely not planned. With a total of 0 nothing is
    // told.
    if (isUnsure) tell(t('planner.proposal.unanswered', result))
    else if (planned < total) tell(t('planner.proposal.notAllPlanned', result))
    else if (total) BkNotification.Toast(t('planner.proposal.allPlanned', result))
    await (isCutShort ? reloadColumns() : refreshPlanifications())
  }

  async function restoreProposals() {
    // Awaited first, so the proposals stay in the store until the lines have been read. The result
    // of the read does not decide whether they are emptied.
    await erp.read(fetchLinesForProposedPlanifications, { preloader: t('planner.proposal.restoring') })
    store.proposedPlanifications = []
    store.failedProposedPlanifications = []
  }

  return { proposePlanification, confirmProposals, restoreProposals, refreshPlanifications }
}
