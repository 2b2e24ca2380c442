/*
 * Turns master data rows into the choices of a picker, and choices into the records of the search
 * field.
 */
import type { Coded, Named } from '@tillora/common/contracts/masterData'

export interface Choice<Value> {
  value: Value
  name: string
  disabled?: boolean
}

export const NO_CHOICE: Choice<string> = { value: '', name: '' }

/**
 * The value keeps the type of the row's id, whereas `byCode` gives strings.
 */
export const byId = <Id>(rows: Named<Id>[]) => rows.map(({ id, name }): Choice<Id> => ({ value: id, name }))
export const byCode = (rows: Coded[]) => rows.map(({ code, name }): Choice<string> => ({ value: code, name }))

/** As the search field takes them. */
export const asRecords = <Value>(choices: Choice<Value>[]) =>
  choices.map(({ value, name }) => ({ Id: value, Nombre: name }))
