import { readOldFields, type OldFields } from '@tillora/common/storage/oldFields'
import { createValueSet } from '@tillora/common/storage/valueSet'
import { params, type ParameterKeys, type ParameterValues } from './registry'

export const paramValues = createValueSet<ParameterValues>('configurationParams', params, 'Server parameter')

/** The shared cell of a server parameter. It holds the default until a value has been loaded. */
export const useParamRef = paramValues.cellOf

export const useParamValues = () => paramValues.cells

export const resetParams = () => paramValues.reset()

/** No old store is known to have held a parameter; every sign-in loads them anew. */
const paramsToMigrate: OldFields<ParameterKeys> = {}

export const migrateParamsFromStores = () => paramValues.migrate(() => readOldFields(paramsToMigrate))
