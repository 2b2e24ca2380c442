import type { MarcajeCerco } from '@tillora/common/production/presencia'
import dayjs from 'dayjs'
import { precisionOf } from './marcaje'
import { callMarcajesAround } from './marcajesAround'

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
    (await callMarcajesAround(idTrabajador, FechaHora)).some(
      marcaje =>
        marcaje.ActividadProduccion?.Id === idActividad &&
        dayjs(marcaje.FechaHora).isSame(FechaHora, precisionOf(marcaje)),
    )
  return (await Promise.all(sent.map(isRecorded))).every(Boolean)
}
