export { convertParamValue } from './convert'
export {
  ConfigurationParameterReturnType,
  ConfigurationParameterSource,
  type ConfigurationParameterProps,
} from './defineConfig'
export { initConfigurationParams, type ConfigurationParametersFetchFunction } from './load'
export { params, type ParameterKeys, type ParameterValues } from './registry'
export { migrateParamsFromStores, resetParams, useParamRef, useParamValues } from './values'
