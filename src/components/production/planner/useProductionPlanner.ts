import type { LineaProduccionPlanificador, Planification } from '@tillora/common/production/planificador'
import { computed, markRaw } from 'vue'
import { useErpCall } from '@/composables/useErpCall'
import { useSortedProductionLines } from '@/composables/useSortedProductionLines'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { watchSession } from '@/js/common/session'
import { t } from '@/js/i18n'
import { assignedLineOf, planificationsOf } from '@/js/productionPlanner/views'
import { asListOrNone } from '@/js/services/asListOrNone'
import {
  callFetchPendingPlanificationsByDate,
  callFetchPlanificationsByProductionLines,
} from '@/js/services/production/planner/planifications'
import { useProductionPlannerStore } from '@/js/stores/productionPlanner'
import { formatDate } from '@/js/utils/date'
import { workingPeriod, workingStartHour } from '@/js/utils/workingDay'
import { MINUTES_FORMAT } from './plannerFormatters'
import { isOvertaken, totalPallets } from './planning/planificationParts'

// The loads fill the store, so they belong to no component and outlive the popup that starts them.
const { read } = useErpCall()

const LOCKS_CONTROLS = { background: true }

/** Only the latest load of a column, or of a line, counts. */
const latestLoads = new Map<number | 'pending', symbol>()

function beginLoad<Key extends number | 'pending'>(keys: Key[]) {
  const turn = Symbol()
  const isSameSession = watchSession()
  for (const key of keys) latestLoads.set(key, turn)
  return () => keys.filter(key => isSameSession() && latestLoads.get(key) === turn)
}

let latestRefresh: symbol | undefined

/** The pending orders as the ERP gave them last: what is divided here changes those of the store. */
let loadedPending: Planification[] = []

/** Hundreds of deep records, none of which is ever changed in place: Vue need not watch them. */
export const frozen = <Row extends object>(rows: Row[]) => rows.map(row => markRaw(row) as Row)

const withPlanifications = (line: LineaProduccionPlanificador, rows: Planification[]) => ({
  ...line,
  PuntosDePaletizado: line.PuntosDePaletizado?.map(point => ({
    ...point,
    Planificaciones: rows.filter(
      ({ PuntoPaletizado: at }) => at?.Id === point.Id && at.LineaProduccion?.Id === line.Id,
    ),
  })),
})

/** Calls for what the ERP has left to plan on the day and in the warehouse that are chosen now. */
export function pendingCall() {
  const { selectedDate, selectedWarehouse } = useProductionPlannerStore()
  const { start, end } = workingPeriod(selectedDate!, workingStartHour())
  const chosen = {
    startDate: formatDate(start, MINUTES_FORMAT),
    endDate: formatDate(end, MINUTES_FORMAT),
    warehouseId: selectedWarehouse?.Id ?? 0,
  }
  return () => callFetchPendingPlanificationsByDate(chosen)
}

/** Loads the planner's two columns into its store. No load rejects, and a failure is only marked in the store. */
export function useProductionPlanner() {
  const store = useProductionPlannerStore()
  const { sortedProductionLines } = useSortedProductionLines()

  const productionsLinesWithPalletizingPoints = computed(() =>
    sortedProductionLines.value.filter(
      ({ PuntosDePaletizado, Almacen }) =>
        PuntosDePaletizado?.length && Almacen && Almacen.Id === store.selectedWarehouse?.Id,
    ),
  )

  const isRequested = (lineId: number) => lineId in store.isLoadingLinePlanifications

  /** Forgets all that was loaded of the lines, and what is still on its way. */
  function resetLines() {
    for (const key of latestLoads.keys()) if (key !== 'pending') latestLoads.delete(key)
    store.unfilteredLinesPlanifications = frozen(
      productionsLinesWithPalletizingPoints.value.map(line => ({ ...line })),
    )
    store.isLoadingLinePlanifications = {}
    store.isLineOutdated = {}
    store.productionLinesPlanificationsNum = {}
    store.productionLinesActiveWorkersNum = {}
    store.productionLinesOptimalWorkersNum = {}
  }

  async function fetchLinesPlanifications(lineIds: number[]) {
    const ids = [...new Set(lineIds)]
    if (!ids.length || !store.selectedWarehouse) return
    const stillLatest = beginLoad(ids)
    for (const id of ids) store.isLoadingLinePlanifications[id] = true

    const call = () => asListOrNone(callFetchPlanificationsByProductionLines(ids))
    const rows = await read(call, LOCKS_CONTROLS)
    const answered = stillLatest()
    for (const id of answered) {
      store.isLoadingLinePlanifications[id] = false
      store.isLineOutdated[id] = !rows
    }
    if (!rows || !answered.length) return

    store.unfilteredLinesPlanifications = store.unfilteredLinesPlanifications.map(line => {
      if (!answered.includes(line.Id)) return line
      const loaded = markRaw(withPlanifications(line, rows))
      store.productionLinesPlanificationsNum[line.Id] = planificationsOf(loaded).length
      return loaded
    })
  }

  /** Proposals outlive the page, and meanwhile their pallets may have been planned on another screen. */
  function findOvertakenProposals(pending: Planification[]) {
    if (!store.hasProposals) return [] // The store would keep the former list to compare with.
    const { proposedPlanifications: proposals, allPendingPlanifications: shown } = store
    // While they are confirmed, the first of an order line leave enough for its others.
    return proposals.filter(
      proposal => isOvertaken(proposal, shown, pending) && isOvertaken(proposal, proposals, pending),
    )
  }

  function dropProposals(overtaken: Planification[]) {
    if (!overtaken.length) return
    store.proposedPlanifications = store.proposedPlanifications.filter(one => !overtaken.includes(one))
    BkNotification.Failure(t('planner.proposal.overtaken'))
  }

  /** Whether the column shows these, divided or not. A proposal that is being confirmed has been taken off it. */
  const isAsShown = (pending: Planification[]) =>
    totalPallets(pending) === totalPallets(store.allPendingPlanifications) &&
    JSON.stringify(pending) === JSON.stringify(loadedPending)

  /** `keepsChoices`: the marks stay, and what is ticked or divided as long as the ERP has the same pending. */
  async function fetchPendingPlanifications({ keepsChoices = false } = {}) {
    if (!store.selectedDate) return
    const stillLatest = beginLoad(['pending'])
    if (!keepsChoices) store.failedProposedPlanifications = []
    store.isLoadingPendingPlanifications = true

    const callPending = pendingCall()
    const rows = await read(() => asListOrNone(callPending()), LOCKS_CONTROLS)
    if (!stillLatest().length) return
    store.isLoadingPendingPlanifications = false
    store.isPendingOutdated = !rows
    if (!rows || (keepsChoices && isAsShown(rows))) return
    if (!store.isRefreshingPlanifications) dropProposals(findOvertakenProposals(rows))
    // Together, or the pallets of a divided part would be shown twice or not at all.
    store.dividedPendingPlanifications = []
    store.unfilteredPendingPlanifications = frozen(rows)
    loadedPending = rows
  }

  async function reloadPendingAndLines(lineIds: number[], options?: { keepsChoices: boolean }) {
    await Promise.all([fetchPendingPlanifications(options), fetchLinesPlanifications(lineIds)])
  }

  /** Gives whether both show what the ERP holds now. A popup closes when its order has changed. */
  async function reloadColumns(options?: { keepsChoices: boolean }) {
    const lineIds = store.unfilteredLinesPlanifications.map(({ Id }) => Id).filter(isRequested)
    await reloadPendingAndLines(lineIds, options)
    return !store.isPendingOutdated && !Object.values(store.isLineOutdated).includes(true)
  }

  /** A refresh overtakes the loads that are under way, and ends with no proposal left. */
  async function refreshPlanifications() {
    const turn = (latestRefresh = Symbol())
    store.isRefreshingPlanifications = true
    await reloadColumns()
    if (turn !== latestRefresh) return
    store.isRefreshingPlanifications = false
    if (store.hasProposals) store.proposedPlanifications = []
  }

  /** A new visit loads all again, and does not wait for a refresh that hangs. */
  function forgetRefresh() {
    latestRefresh = undefined
    store.isRefreshingPlanifications = false
  }

  const fetchLinesForProposedPlanifications = () =>
    fetchLinesPlanifications(
      store.proposedPlanifications
        .flatMap(proposal => assignedLineOf(proposal)?.Id || [])
        .filter(id => !isRequested(id)),
    )

  return {
    productionsLinesWithPalletizingPoints,
    isRequested,
    resetLines,
    fetchLinesPlanifications,
    fetchPendingPlanifications,
    dropProposals,
    fetchLinesForProposedPlanifications,
    reloadPendingAndLines,
    reloadColumns,
    refreshPlanifications,
    forgetRefresh,
  }
}
