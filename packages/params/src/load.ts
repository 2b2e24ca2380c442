/*
 * Asks the server for the parameters whose rules fit the user's modules and processes, and puts
 * the converted reply into the shared value set. The registry supplies the rules and the request
 * fields, and the caller supplies the fetch function.
 */
import type { ParametroConfiguracion } from '@tillora/common/parametros'
import { convertParamValue } from './convert'
import type { ConfigurationParameterProps } from './defineConfig'
import { params, type ParameterKeys } from './registry'
import { paramValues } from './values'

/** Gives the body of the reply. */
export type ConfigurationParametersFetchFunction = (
  request: ParametroConfiguracion[],
) => Promise<ParametroConfiguracion[] | null>

/**
 * No requirement means that it is met; otherwise one shared id is enough, so [1, 2] is met by [2,
 * 3].
 */
const meets = (required: number[], available: number[]) =>
  !required.length || required.some(id => available.includes(id))

const shouldLoadParam = (
  { loadingRules }: ConfigurationParameterProps,
  moduleIds: number[],
  processIds: number[],
) => meets(loadingRules.requiredModuleIds, moduleIds) && meets(loadingRules.requiredProcessIds, processIds)

function requestFor(Codigo: ParameterKeys): ParametroConfiguracion {
  const { source, component, useCaseCode, entityModel, searchField } = params[Codigo]
  return {
    Codigo,
    LugarDefinicionParametro: source,
    Componente: component,
    CodigoCasoUso: useCaseCode,
    NombreEntidad: entityModel,
    CampoBusqueda: searchField,
  }
}

/** Loads the parameters that this user needs, which keep their values if nothing comes. The others get their defaults. */
export async function initConfigurationParams(
  moduleIds: number[],
  processIds: number[],
  fetchParams: ConfigurationParametersFetchFunction,
) {
  const needed = paramValues.names.filter(name => shouldLoadParam(params[name], moduleIds, processIds))
  // Comes before the request, so these are reset even if the fetch rejects.
  paramValues.reset(paramValues.names.filter(name => !needed.includes(name)))

  const reply = await fetchParams(needed.map(requestFor))
  // An empty list counts as no answer; assigning from it would overwrite the kept values.
  if (!Array.isArray(reply) || !reply.length) return

  // Codes must match exactly in case, and the first of several entries counts.
  const valueOf = (name: ParameterKeys) =>
    convertParamValue(params[name], reply.find(({ Codigo }) => Codigo === name)?.Valor)
  // A name missing from the reply is converted from undefined.
  paramValues.assign(Object.fromEntries(needed.map(name => [name, valueOf(name)])))
}
