import type { ValueOf } from '@tillora/common/enums'

/** The ERP's codes for where a parameter is defined. */
export const ConfigurationParameterSource = Object.freeze({ ERP: 0, WebService: 1 })
export type ConfigurationParameterSource = ValueOf<typeof ConfigurationParameterSource>

export const ConfigurationParameterReturnType = Object.freeze({
  STRING: 0,
  NUMBER: 1,
  BOOLEAN: 2,
  OBJECT: 3,
  JSON: 4,
})
export type ConfigurationParameterReturnType = ValueOf<typeof ConfigurationParameterReturnType>

/** The user needs any one id of each list; an empty list sets no condition. */
interface LoadingRules {
  requiredModuleIds: number[]
  requiredProcessIds: number[]
}

export interface ConfigurationParameterProps<Value = unknown> {
  source: ConfigurationParameterSource
  /** Only of the ERP's parameters, as is `useCaseCode`. */
  component?: string
  useCaseCode?: string
  returnType: ConfigurationParameterReturnType
  defaultValue: Value
  info?: string
  /** The entity into which the server turns the value, and the field by which it finds it. */
  entityModel?: string
  searchField?: string
  loadingRules: LoadingRules
}

type Declared<Value = unknown> = Omit<ConfigurationParameterProps<Value>, 'loadingRules'> & {
  loadingRules?: Partial<LoadingRules>
}

/**
 * A group of parameters, by their codes in the ERP (misspellings included). `shared` holds for those without rules of
 * their own: an ERP may refuse the whole request over one parameter of a module that it does not have.
 */
export function defineConfig<Values>(
  group: { [Name in keyof Values]: Declared<Values[Name]> },
  shared?: Pick<Declared, 'loadingRules'>,
) {
  const completed = Object.entries<Declared>(group).map(([name, { loadingRules, ...param }]) => [
    name,
    {
      ...param,
      loadingRules: {
        requiredModuleIds: [],
        requiredProcessIds: [],
        ...(loadingRules ?? shared?.loadingRules),
      },
    },
  ])
  return Object.fromEntries(completed) as {
    [Name in keyof Values]: ConfigurationParameterProps<Values[Name]>
  }
}

const { ERP, WebService } = ConfigurationParameterSource
const { STRING, NUMBER, BOOLEAN, OBJECT } = ConfigurationParameterReturnType

export const erp = (component: string, useCaseCode?: string) => ({ source: ERP, component, useCaseCode })
export const webService = { source: WebService }

export const flag = (defaultValue = false) => ({ returnType: BOOLEAN, defaultValue })
export const text = (defaultValue: string | null = null) => ({ returnType: STRING, defaultValue })
export const number = () => ({ returnType: NUMBER, defaultValue: null as number | null })
export const entity = <Entity>(entityModel: string, searchField: string) => ({
  returnType: OBJECT,
  defaultValue: null as Entity | null,
  entityModel,
  searchField,
})

export const forProcess = (...requiredProcessIds: number[]) => ({ loadingRules: { requiredProcessIds } })
