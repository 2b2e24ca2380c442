/*
 * Lists the configuration parameters, each with a ref to its value, filters them by a search term
 * and sorts them into titled groups. `listParams` builds the entries; `isParamVisible` and
 * `groupParams` work on them without changing them. A caller may therefore filter first, and the
 * counts in the titles then cover just what was passed on.
 */
import { groupBy } from '@tillora/common/objects'
import {
  ConfigurationParameterSource,
  params,
  useParamRef,
  type ConfigurationParameterProps,
  type ParameterKeys,
} from '@tillora/params'
import type { Settings } from '@tillora/settings'
import type { Ref } from 'vue'
import { getModuleName, getProcessName } from '@/js/utils/moduleProcesses'

export interface InternalParam extends ConfigurationParameterProps {
  paramKey: string
  paramRef: Ref<unknown>
}

export type Grouping = Settings['ConfiguracionesInternas.TipoAgrupacionParametros']

const uncategorizedGroupName = 'Otro'

export const compareNames = new Intl.Collator('es', { sensitivity: 'base' }).compare

/**
 * Accents count here, unlike in `compareNames`. An empty term matches whatever text is defined, so
 * it hides no parameter.
 */
export const hasTerm = (text: string | undefined, term: string) =>
  !!text?.toLowerCase().includes(term.toLowerCase())

export const isOfErp = ({ source }: InternalParam) => source === ConfigurationParameterSource.ERP

export const sourceName = (param: InternalParam) => (isOfErp(param) ? 'ERP' : 'WS')

export const listParams = (): InternalParam[] =>
  (Object.keys(params) as ParameterKeys[])
    .sort(compareNames)
    .map(paramKey => ({ ...params[paramKey], paramKey, paramRef: useParamRef(paramKey) }))

export const isParamVisible = ({ paramKey, info, entityModel }: InternalParam, term: string) =>
  [paramKey, info, entityModel].some(text => hasTerm(text, term))

/** A parameter stands in the group of each module or process that it is loaded for. */
export function groupParams(listed: InternalParam[], grouping: Exclude<Grouping, 'none'>) {
  function groupsOf(param: InternalParam) {
    if (grouping === 'source') return [{ key: param.source, name: sourceName(param) }]
    const { requiredModuleIds, requiredProcessIds } = param.loadingRules
    const [ids, nameOf] =
      grouping === 'module' ? [requiredModuleIds, getModuleName] : [requiredProcessIds, getProcessName]
    return ids.length
      ? ids.map(key => ({ key, name: nameOf(key) }))
      : [{ key: 0, name: uncategorizedGroupName }]
  }
  // One entry for each pair of parameter and group: one with the process ids 6624 and 6619 gives
  // two, and counts in both titles.
  const entries = listed.flatMap(param => groupsOf(param).map(group => ({ ...group, param })))
  // The title already ends in its count, as in "Otro (1)", so only its start is compared.
  const isLast = ({ title }: { title: string }) => Number(title.startsWith(uncategorizedGroupName))
  return [...groupBy(entries, ({ key }) => key)]
    .map(([key, members]) => ({
      key,
      title: `${members[0]!.name} (${members.length})`,
      params: members.map(({ param }) => param),
    }))
    .sort((a, b) => isLast(a) - isLast(b) || a.title.localeCompare(b.title))
}
