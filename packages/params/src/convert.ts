import { ConfigurationParameterReturnType, type ConfigurationParameterProps } from './defineConfig'

/** Any other text is true, "N" included: installations rely on it. */
const convertParamValueToBoolean = (text: string) =>
  !['false', 'no', '0', ''].includes(text.trim().toLowerCase())

function parseJson(text: string): unknown {
  try {
    return JSON.parse(text)
  } catch {
    return undefined
  }
}

function convert(returnType: ConfigurationParameterReturnType, value: unknown) {
  switch (returnType) {
    case ConfigurationParameterReturnType.NUMBER: {
      const number = typeof value === 'string' ? parseInt(value, 10) : value
      return Number.isFinite(number) ? number : undefined
    }
    case ConfigurationParameterReturnType.BOOLEAN:
      if (typeof value === 'string') return convertParamValueToBoolean(value)
      return typeof value === 'boolean' ? value : undefined
    case ConfigurationParameterReturnType.JSON:
      return typeof value === 'string' ? parseJson(value) : undefined
    default:
      return value
  }
}

/** The server's value in the parameter's type; the default when there is none or it does not fit. */
export const convertParamValue = (
  { returnType, defaultValue }: Pick<ConfigurationParameterProps, 'returnType' | 'defaultValue'>,
  value: unknown,
) => convert(returnType, value) ?? defaultValue
