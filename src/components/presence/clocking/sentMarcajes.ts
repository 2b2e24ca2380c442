import type { MarcajeCerco } from '@tillora/common/production/presencia'
import dayjs from 'dayjs'
import { callWorkerRecordsXDate } from '@/js/services/presence/clockings'
import { formatDayToISO } from '@/js/utils/date'

/** What tells a clocking among those that the ERP has. */
export type SentMarcaje = ReturnType<typeof sentMarcajeOf>

export const sentMarcajeOf = ({ Trabajador, ActividadProduccion, FechaHora }: MarcajeCerco) => ({
  idTrabajador: Trabajador.Id,
  idActividad: ActividadProduccion?.Id,
  FechaHora,
})

/** Whether the ERP has all of them. */
export async function areRecorded(sent: SentMarcaje[]) {
  const isRecorded = async ({ idTrabajador, idActividad, FechaHora }: SentMarcaje) =>
    (await callWorkerRecordsXDate(idTrabajador, formatDayToISO(FechaHora))).some(
      marcaje =>
        marcaje.ActividadProduccion?.Id === idActividad &&
        dayjs(marcaje.FechaHora).isSame(FechaHora, 'second'),
    )
  return (await Promise.all(sent.map(isRecorded))).every(Boolean)
}
