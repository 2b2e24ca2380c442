/*
 * Gives the translated names of criteria and of planning models. The tables hold translation keys
 * rather than texts, so that each call translates anew.
 */
import { t } from '@/js/i18n'
import type { PlanificationCriteriaKey, PlanificationModelItem } from '@/js/productionPlanner/criteria'

/**
 * The Record type makes a new criterion key fail to compile until it has a text here.
 */
const CRITERIA: Record<PlanificationCriteriaKey, string> = {
  clientsPriority: 'planner.criteria.clients.title',
  clientTypesPriority: 'planner.criteria.clientTypes.title',
  destinationCountriesPriority: 'planner.criteria.countries.title',
  certificationsPriority: 'planner.criteria.certifications.title',
  departureDate: 'planner.criteria.departureDate',
  arrivalDate: 'planner.criteria.arrivalDate',
  stockByFamily: 'planner.criteria.stockByFamily',
  stockByMaterials: 'planner.criteria.stockByMaterials',
  lineAvailability: 'planner.criteria.lineAvailability',
  preselectionByPackagingType: 'planner.criteria.packagingType',
}

const MODELS: Record<number, string> = {
  1: 'planner.criteria.model.random',
  2: 'planner.criteria.model.linear',
  3: 'planner.criteria.model.ai',
  4: 'planner.criteria.model.linearAndAi',
}

export const criterionName = (key: PlanificationCriteriaKey) => t(CRITERIA[key])

/**
 * An id that the table lacks falls back on the model's own label: 2 gives the translated linear
 * model, 5 gives `label` as it came.
 */
export const modelName = ({ id, label }: PlanificationModelItem) => (MODELS[id] ? t(MODELS[id]) : label)
