/*
 * Decides how a report parameter is edited and converts its value between the ERP's form and the
 * text of a field. The name may select a picker and the type selects the kind of input; together
 * with visibility they settle whether there is an editor at all. textOf leads from the stored
 * value to the text, and readText leads back with either a value or an error. Empty text is a
 * valid value for readText whatever the type.
 */
import type { ParametroImpreso } from '@tillora/common/informes'
import { t } from '@/js/i18n'
import { MISSING_DATES } from '@/js/utils/date'
import { formatTypedNumber, parseQuantity, quantityHint } from '@/js/utils/number'

export interface PickerConfig {
  method: 'getFarmersFullInfo' | 'getAllVarieties' | 'getAllCountries' | 'getAllFamilies'
  /** The field of the picked row that is sent. */
  returnValue: 'code' | 'id'
  nameInput: string
}

const PICKERS = new Map<string, PickerConfig>([
  ['CodigoProveedor', { method: 'getFarmersFullInfo', returnValue: 'code', nameInput: 'Agricultores' }],
  ['CodigoArticulo', { method: 'getAllVarieties', returnValue: 'code', nameInput: 'Articulos' }],
  ['CodigoPais', { method: 'getAllCountries', returnValue: 'id', nameInput: 'Paises' }],
  ['CodigoFamilia', { method: 'getAllFamilies', returnValue: 'code', nameInput: 'Familias' }],
])

/**
 * A type missing here still gets a text input from GetInputType, but hasEditor refuses it.
 */
const INPUT_TYPES = new Map([
  ['String', 'text'],
  ['Decimal', 'decimal'],
  ['Int32', 'numeric'],
  ['Int64', 'numeric'],
  ['DateTime', 'date'],
  ['Boolean', 'boolean'],
] as const) as ReadonlyMap<string, 'text' | 'decimal' | 'numeric' | 'date' | 'boolean'>

export const GetConfigOfExpecialParam = (name: string) => PICKERS.get(name)

export const GetInputType = (kind: string) => INPUT_TYPES.get(kind) ?? 'text'

/** The others are posted as they came. */
export const hasEditor = ({ Visible, Nombre, TipoParametro }: ParametroImpreso) =>
  Visible && (PICKERS.has(Nombre) ? TipoParametro === 'String' : INPUT_TYPES.has(TipoParametro))

/** The ERP's value as its field shows it. */
export function textOf({ TipoParametro, Valor }: ParametroImpreso) {
  const text = String(Valor ?? '')
  const type = GetInputType(TipoParametro)
  if (type === 'date') {
    // Cut out as text, so no time zone can shift the day. Without a match the day is empty, and so
    // is the result.
    const day = /^\d{4}-\d\d-\d\d/.exec(text)?.[0] ?? ''
    return MISSING_DATES.some(none => none.startsWith(day)) ? '' : day
  }
  if (type === 'boolean') return /^(true|false)$/.exec(text.toLowerCase())?.[0] ?? ''
  // Empty text is excluded because Number('') is 0, which would show a zero that nobody entered.
  if (type === 'decimal' && text && Number.isFinite(Number(text))) return formatTypedNumber(Number(text), 10)
  return text
}

/** What the ERP gets for a field's text, or else what is wrong with it. */
export function readText(
  { TipoParametro }: ParametroImpreso,
  text: string,
): { value?: string; error?: string } {
  const type = GetInputType(TipoParametro)
  // Whole numbers stay digits in a string, so a long Int64 loses no precision; "12.5" gives the
  // error.
  if (text && type === 'numeric')
    return /^-?\d+$/.test(text.trim()) ? { value: text.trim() } : { error: t('reports.notAWholeNumber') }
  if (!text || type !== 'decimal') return { value: text }
  const number = parseQuantity(text)
  return number === null
    ? { error: quantityHint(text) ?? t('reports.notANumber') }
    : { value: String(number) }
}
