import type { Partida } from '@tillora/common/traceability/partida'

/** With leading zeros. The minus sign counts towards the length, and a longer number is never cut. */
export function EstablecerLogitudFija(inputNumber: number | null | undefined, length: number) {
  if (inputNumber == null) {
    console.log(`ERROR->SoporteNumeracion->EstablecerLogitudFija->${inputNumber} is not a number`)
    return inputNumber
  }
  const sign = inputNumber < 0 ? '-' : ''
  return sign + String(Math.abs(inputNumber)).padStart(length - sign.length, '0')
}

export const FormatearXDecimales = (value: number, precision: number) => Number(value.toFixed(precision))

/** The number that a text of the ERP begins with, or NaN. For what a user types, see `parseQuantity`. */
export const ParsearNumeroDesdeCadena = (string: string) => parseFloat(string.replace(',', '.'))

/** "A/0000042". Nothing for a record without its batch. */
export const FormatearIdentificadorPartida = (partida?: Pick<Partida, 'Serie' | 'Numero'> | null) =>
  partida ? `${partida.Serie ?? ''}/${EstablecerLogitudFija(partida.Numero, 7) ?? ''}` : ''
