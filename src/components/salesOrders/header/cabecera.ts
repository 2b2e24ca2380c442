import type { Direccion } from '@tillora/common/sujetos'
import { formatDayToISO } from '@/js/utils/date'

/** The only shipping address, or else the default one. */
export function usualDireccion(direcciones: Direccion[]) {
  const deEnvio = direcciones.filter(({ UsoDireccion }) => UsoDireccion === 'Envio')
  return deEnvio.find(({ UsoDefecto }) => UsoDefecto || deEnvio.length === 1) ?? null
}

/** `hour` as the time picker reports it: "7:05". */
export const fechaOf = (day: Date, hour = '0:00') => `${formatDayToISO(day)}T${hour.padStart(5, '0')}:00`
