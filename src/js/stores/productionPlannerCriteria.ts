import { defineStore } from 'pinia'
import {
  CRITERIA_SETTINGS,
  DEFAULT_PLANIFICATION_MODEL,
  type CriteriaFilterSettings,
  type CriteriaSelectedValues,
} from '@/js/productionPlanner/criteria'

/** It belongs to the device: signing out leaves it as it is. */
export const useProductionPlannerCriteriaStore = defineStore('productionPlannerCriteria', {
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
