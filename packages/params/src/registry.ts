/*
 * Merges the parameter groups into one flat table, from which the types of names and values are
 * derived. Each key doubles as the code sent to the server. If two groups used the same key, the
 * one spread later would win.
 */
import { alhondigas } from './groups/alhondigas'
import { appOrders } from './groups/appOrders'
import { common } from './groups/common'
import { contracts } from './groups/contracts'
import { dumping } from './groups/dumping'
import { expeditions } from './groups/expeditions'
import { picking } from './groups/picking'
import { presence } from './groups/presence'
import { repairParts } from './groups/repairParts'
import { traceability } from './groups/traceability'
import { warehouse } from './groups/warehouse'

export const params = {
  ...alhondigas,
  ...appOrders,
  ...common,
  ...contracts,
  ...dumping,
  ...expeditions,
  ...picking,
  ...presence,
  ...repairParts,
  ...traceability,
  ...warehouse,
}

export type ParameterKeys = keyof typeof params
export type ParameterValues = { [Name in ParameterKeys]: (typeof params)[Name]['defaultValue'] }
