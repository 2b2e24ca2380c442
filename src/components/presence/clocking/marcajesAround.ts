import type { Fecha } from '@tillora/common/respuesta'
import dayjs from 'dayjs'
import { callWorkerRecordsXDate } from '@/js/services/presence/clockings'
import { formatDayToISO } from '@/js/utils/date'

/** They are listed by working day, and a night shift's may count for the day before or the one after. */
export async function callMarcajesAround(idTrabajador: number, ...times: Fecha[]) {
  const days = times.flatMap(time =>
    [-1, 0, 1].map(days => formatDayToISO(dayjs(time).add(days, 'day').toDate())),
  )
  return (await Promise.all([...new Set(days)].map(day => callWorkerRecordsXDate(idTrabajador, day)))).flat()
}
