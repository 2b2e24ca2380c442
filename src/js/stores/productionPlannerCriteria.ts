/*
 * Holds the planner's criteria, as filter settings split into enabled and disabled plus the values
 * chosen for them, and stores the whole state, not a picked part.
 */
import { defineStore } from 'pinia'
import {
  CRITERIA_SETTINGS,
  DEFAULT_PLANIFICATION_MODEL,
  type CriteriaFilterSettings,
  type CriteriaSelectedValues,
} from '@/js/productionPlanner/criteria'

/** The planner's criteria belong to the device: signing out leaves them as they are. */
export const useProductionPlannerCriteriaStore = defineStore('productionPlannerCriteria', {
  // The settings and the model are copied one level deep, since the store changes its state in
  // place and a reset must find the imported defaults unaltered.
  state: (): { filterSettings: CriteriaFilterSettings; selectedValues: CriteriaSelectedValues } => ({
    filterSettings: { enabled: CRITERIA_SETTINGS.map(setting => ({ ...setting })), disabled: [] },
    selectedValues: {
      model: { ...DEFAULT_PLANIFICATION_MODEL },
      clientsPriority: [],
      clientTypesPriority: [],
      destinationCountriesPriority: [],
      certificationsPriority: [],
      departureDate: true,
      arrivalDate: true,
      stockByFamily: true,
      stockByMaterials: true,
      lineAvailability: true,
      preselectionByPackagingType: true,
    },
  }),
  persist: true,
})
