import type { MarcajeCerco } from '@tillora/common/production/presencia'
import dayjs from 'dayjs'
import { fechaHoraOf, precisionOf } from './marcaje'
import { callMarcajesAround } from './marcajesAround'

/** By then another shift begins, also where nobody clocks out. */
const SHIFT_HOURS = 8

/** What tells a clocking among those that the ERP has. */
export type SentMarcaje = ReturnType<typeof sentMarcajeOf>

export const sentMarcajeOf = ({ Trabajador, ActividadProduccion, FechaHora }: MarcajeCerco) => ({
  idTrabajador: Trabajador.Id,
  idActividad: ActividadProduccion?.Id,
  FechaHora,
  /** Its own time may be a chosen one. */
  sentAt: fechaHoraOf(new Date()),
})

const isIt = (marcaje: MarcajeCerco, { idActividad, FechaHora }: SentMarcaje) =>
  marcaje.ActividadProduccion?.Id === idActividad &&
  dayjs(marcaje.FechaHora).isSame(FechaHora, precisionOf(marcaje))

/**
 * Whether the ERP has all of them, and the tap of that time would only repeat them: whoever has clocked in between is to
 * begin anew, maybe the next morning.
 */
export async function areRecorded(sent: SentMarcaje[], tappedAt: Date) {
  if (sent.some(({ sentAt }) => dayjs().diff(sentAt, 'hour') >= SHIFT_HOURS)) return false
  async function isRecorded(one: SentMarcaje) {
    const marcajes = await callMarcajesAround(one.idTrabajador, one.FechaHora, one.sentAt)
    const own = sent.filter(({ idTrabajador }) => idTrabajador === one.idTrabajador)
    const isSince = ({ FechaHora }: MarcajeCerco) =>
      dayjs(FechaHora).isAfter(one.sentAt) && !dayjs(FechaHora).isAfter(tappedAt)
    return (
      marcajes.some(marcaje => isIt(marcaje, one)) &&
      !marcajes.some(marcaje => isSince(marcaje) && !own.some(other => isIt(marcaje, other)))
    )
  }
  return (await Promise.all(sent.map(isRecorded))).every(Boolean)
}
