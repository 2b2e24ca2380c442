import type { Almacen } from '@tillora/common/entorno'
import { TipoCalculoRendimiento } from '@tillora/common/enumsProduccion'
import type { LineaProduccionPlanificador, Planification } from '@tillora/common/production/planificador'
import { defineStore } from 'pinia'
import { linesView, pendingView } from '@/js/productionPlanner/views'

const noFilters = () => ({
  clientsIds: [] as number[],
  productsIds: [] as number[],
  references: [] as string[],
})

const byLine = <Value>() => ({}) as Record<number, Value>

const remembered = () => ({
  /** A date when just chosen, ISO text once it has been through storage. */
  selectedDate: null as Date | string | null,
  /** Otherwise it is today, also at the next opening. */
  isDateChosen: false,
  /** The working day that was running then. */
  dateChosenOn: null as Date | string | null,
  linesPlanificationsFilters: { productionLinesIds: [] as number[], ...noFilters() },
  pendingPlanificationsFilters: noFilters(),
  useHistoricalDataForYieldsCalculation: false,
  showProgressIndicatorInPlanningCards: true,
  autoFetchYieldsInCalendar: true,
})

export const useProductionPlannerStore = defineStore('productionPlanner', {
  state: () => ({
    ...remembered(),
    selectedWarehouse: null as Almacen | null,

    isLoadingPendingPlanifications: false,
    /** The last load failed: what is shown may have been planned since. */
    isPendingOutdated: false,
    unfilteredPendingPlanifications: [] as Planification[],
    selectedPendingPlanifications: [] as Planification[],
    /** Parts split off on the device; the ERP knows nothing of them. */
    dividedPendingPlanifications: [] as Planification[],

    /** A line that has never been asked for has no entry. */
    isLoadingLinePlanifications: byLine<boolean>(),
    isLineOutdated: byLine<boolean>(),
    unfilteredLinesPlanifications: [] as LineaProduccionPlanificador[],
    productionLinesPlanificationsNum: byLine<number>(),
    productionLinesActiveWorkersNum: byLine<number>(),
    productionLinesOptimalWorkersNum: byLine<number>(),
    isRefreshingPlanifications: false,

    proposedPlanifications: [] as Planification[],
    failedProposedPlanifications: [] as Planification[],
    isLoadingProposedPlanifications: false,
  }),

  getters: {
    allPendingPlanifications: state => [
      ...state.unfilteredPendingPlanifications,
      ...state.dividedPendingPlanifications,
    ],
    filteredLinesPlanifications: state =>
      linesView(
        state.unfilteredLinesPlanifications,
        state.selectedWarehouse?.Id,
        state.linesPlanificationsFilters,
        state.proposedPlanifications,
      ),
    filteredPendingPlanifications: state =>
      pendingView(
        state.unfilteredPendingPlanifications,
        state.dividedPendingPlanifications,
        state.pendingPlanificationsFilters,
        state.proposedPlanifications,
      ),
    isLoadingLines: state => Object.values(state.isLoadingLinePlanifications).includes(true),
    isLoadingPlanifications(): boolean {
      return this.isLoadingPendingPlanifications || this.isLoadingLines
    },
    hasProposals: state => state.proposedPlanifications.length > 0,
    yieldCalculationType: state =>
      TipoCalculoRendimiento[state.useHistoricalDataForYieldsCalculation ? 'Historico' : 'Estandar'],
  },

  persist: { pick: Object.keys(remembered()) },
})
