/*
 * Defines the criteria and models that a production plan can be made with, and turns the enabled
 * criteria and the chosen values into the list for the planner. A criterion is either a switch
 * with a boolean value or an entity criterion with a list of chosen records, and its key decides
 * which. The key also links a setting to its value, while the position among the enabled settings
 * becomes the order sent.
 */
import type { ConId } from '@tillora/common/entidad'
import type { ValueOf } from '@tillora/common/enums'
import { deepFreeze } from '@tillora/common/objects'
import type { PlanificationCriterionQuillon } from '@tillora/common/production/planificador'

export const PlanificationCriterionType = Object.freeze({
  Undefined: 0,
  ClientsPriority: 1,
  ClientTypesPriority: 2,
  DestinationCountriesPriority: 3,
  CertificationsPriority: 4,
  DepartureDate: 6,
  ArrivalDate: 7,
  StockByFamily: 8,
  StockByMaterials: 9,
  LineAvailability: 10,
  PreselectionByPackagingType: 12,
})
export type PlanificationCriterionType = ValueOf<typeof PlanificationCriterionType>

export const PlanificationModel = Object.freeze({ Undefined: 0, Random: 1, LinearProgramming: 2 })

export const CRITERION_MIN_PRIORITY = 0
export const CRITERION_MAX_PRIORITY = 1
export const CRITERION_MAX_DECIMAL_DIGITS = 2
export const CRITERION_DEFAULT_WEIGHT = 1
export const CRITERION_ITEM_MIN_PRIORITY = 0
export const CRITERION_ITEM_MAX_PRIORITY = 99

/**
 * The switch keys. Their type derives from this list and isEntityCriterion reads it, so a new
 * switch must be added here, or it will count as an entity criterion.
 */
export const CHECKBOXES_KEYS = [
  'departureDate',
  'arrivalDate',
  'stockByFamily',
  'stockByMaterials',
  'lineAvailability',
  'preselectionByPackagingType',
] as const

export type SwitchCriteriaKey = (typeof CHECKBOXES_KEYS)[number]
export type EntityCriteriaKey =
  'clientsPriority' | 'clientTypesPriority' | 'destinationCountriesPriority' | 'certificationsPriority'
export type PlanificationCriteriaKey = SwitchCriteriaKey | EntityCriteriaKey

export const isEntityCriterion = (key: PlanificationCriteriaKey): key is EntityCriteriaKey =>
  !(CHECKBOXES_KEYS as readonly string[]).includes(key)

export interface CriteriaSetting {
  type: PlanificationCriterionType
  key: PlanificationCriteriaKey
  /** The criterion's name for the ERP, in Spanish whatever the app's language. */
  label: string
  weight?: number | null
}

export interface PlanificationModelItem {
  id: number
  label: string
}

export interface CriteriaFilterSettings {
  /** In their order of application. */
  enabled: CriteriaSetting[]
  disabled: CriteriaSetting[]
}

/** A customer, a country, a customer type or a certification. */
export interface CriterionEntity extends ConId {
  Codigo?: string
  Nombre?: string
  NombreComun?: string
  Prioridad?: number | null
}

/**
 * An entity criterion holds its chosen records, a switch its state, both under the same key as in
 * the settings.
 */
export type CriteriaSelectedValues = { model: PlanificationModelItem | null } & Record<
  EntityCriteriaKey,
  CriterionEntity[]
> &
  Record<SwitchCriteriaKey, boolean>

const Type = PlanificationCriterionType
const setting = (type: PlanificationCriterionType, key: PlanificationCriteriaKey, label: string) => ({
  type,
  key,
  label,
  weight: CRITERION_DEFAULT_WEIGHT,
})

/**
 * Shared defaults, each with weight 1. They are frozen, so another weight or order needs copies.
 */
export const CRITERIA_SETTINGS = deepFreeze([
  setting(Type.ClientsPriority, 'clientsPriority', 'Prioridad Cliente'),
  setting(Type.ClientTypesPriority, 'clientTypesPriority', 'Prioridad Tipo de Cliente'),
  setting(Type.DestinationCountriesPriority, 'destinationCountriesPriority', 'Prioridad País destino'),
  setting(Type.CertificationsPriority, 'certificationsPriority', 'Prioridad Certificación'),
  setting(Type.DepartureDate, 'departureDate', 'Fecha Salida'),
  setting(Type.ArrivalDate, 'arrivalDate', 'Fecha Llegada'),
  setting(Type.StockByFamily, 'stockByFamily', 'Disponibilidad Stock por Familia'),
  setting(Type.StockByMaterials, 'stockByMaterials', 'Disponibilidad Stock por Materiales'),
  setting(Type.LineAvailability, 'lineAvailability', 'Disponibilidad Línea'),
  setting(
    Type.PreselectionByPackagingType,
    'preselectionByPackagingType',
    'Preselección por tipo de confección',
  ),
])

export const CRITERIA_MODELS = deepFreeze([
  { id: PlanificationModel.Random, label: 'Modelo aleatorio' },
  { id: PlanificationModel.LinearProgramming, label: 'Modelo de programación lineal' },
  { id: 3, label: 'Modelo de IA' },
  { id: 4, label: 'Modelo de programación lineal + Modelo de IA' },
])

/**
 * Taken by position, so reordering the models changes the default, now linear programming.
 */
export const DEFAULT_PLANIFICATION_MODEL = CRITERIA_MODELS[1]

/** A switch that is off is left out, but keeps its place in the count. */
export const getCriteria = (enabled: CriteriaSetting[], values: CriteriaSelectedValues) =>
  enabled.flatMap(({ type, key, label, weight }, index): PlanificationCriterionQuillon[] => {
    // Certifications are sent without a value, whatever has been chosen for them.
    const Value = type === Type.CertificationsPriority ? undefined : values[key]
    // Only an exact false drops out; an empty list of records is still sent. With departureDate
    // on, arrivalDate off and stockByFamily on, the result holds the orders 1 and 3.
    if (Value === false) return []
    // A null or missing weight becomes 1, but a weight of 0 stays 0.
    const Weight = weight ?? CRITERION_DEFAULT_WEIGHT
    return [{ Name: label, Description: '', Type: type, Order: index + 1, Weight, Value }]
  })
