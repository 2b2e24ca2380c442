import { defineStore } from 'pinia'

const noFilters = () => ({
  clientsIds: [] as number[],
  productsIds: [] as number[],
  references: [] as string[],
})

const remembered = () => ({
  /** A date when just chosen, ISO text once it has been through storage. */
  selectedDate: null as Date | string | null,
  linesPlanificationsFilters: { productionLinesIds: [] as number[], ...noFilters() },
  pendingPlanificationsFilters: noFilters(),
  useHistoricalDataForYieldsCalculation: false,
  showProgressIndicatorInPlanningCards: true,
  autoFetchYieldsInCalendar: true,
})

export const useProductionPlannerStore = defineStore('productionPlanner', {
  state: remembered,
  persist: { pick: Object.keys(remembered()) },
})
