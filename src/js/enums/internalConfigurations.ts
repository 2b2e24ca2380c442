import { ConfigurationParameterReturnType } from '@tillora/params'

const { STRING, NUMBER, BOOLEAN, OBJECT, JSON } = ConfigurationParameterReturnType

/** The kind of editor for each type of parameter. */
export const returnTypeComponent = {
  [STRING]: 'text',
  [NUMBER]: 'number',
  [BOOLEAN]: 'boolean',
  [OBJECT]: 'object',
  [JSON]: 'object',
} as const
