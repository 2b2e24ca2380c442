import { objectEntries } from '@tillora/common/objects'
import type { Retornable } from '@tillora/common/sales/retornables'
import dayjs from 'dayjs'
import { isReturnableOrder } from '../retornable'
import { defaultDateOf } from './lineasRetornables'

/** How the ERP stores that there never was a plate. */
export const NO_MATRICULA = '.'

export type Transporte = ReturnType<typeof transporteOf>

export const transporteOf = (record?: Retornable) => ({
  /** Null: there never was one, which is stored otherwise than an emptied field. */
  matricula: record?.Matricula === NO_MATRICULA ? null : (record?.Matricula ?? null),
  conductor: (record && !isReturnableOrder(record) && record.NombreConductor) || '',
  acreedor: record?.Acreedor ?? null,
  salida: dayjs(record && defaultDateOf(record, 'FechaSalida')).toDate(),
  llegada: dayjs(record && defaultDateOf(record, 'FechaLlegada')).toDate(),
})

/** `time` is "H:MM". Without a real change it is the same moment, with its seconds. */
export function movedTo(moment: Date, day: Date | null, time = dayjs(moment).format('H:mm')) {
  const [hour = NaN, minute = NaN] = time.split(':').map(Number)
  const moved = dayjs(day ?? moment)
    .hour(hour)
    .minute(minute)
    .startOf('minute')
  return moved.isValid() && !moved.isSame(moment, 'minute') ? moved.toDate() : moment
}

/** The transport of the stored movement, with the fields that were changed here. */
export function mergedTransporte(stored: Retornable, before: Transporte, now: Transporte): Transporte {
  const changed = objectEntries(now).filter(([field, value]) => value !== before[field])
  return { ...transporteOf(stored), ...Object.fromEntries(changed) }
}
