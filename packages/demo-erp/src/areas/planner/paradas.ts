/*
 * Records the stops of production lines and lists those still open. Saving creates or changes a
 * stop, finishing only sets a flag, and the listings leave flagged stops out, so a finished stop
 * stays in the data but can no longer be reached from here. A stop without an end carries
 * FECHA_VACIA, which the query by working day has to treat as open-ended.
 */
import { FECHA_VACIA } from '@tillora/common/entidad'
import type { LineaProduccionPeriodoInactividad, ParadaGuardada } from '@tillora/common/production/parada'
import dayjs from 'dayjs'
import type { Datos } from '../../data'
import { idsDe, lineaDe, porId, siguienteId } from '../../packing/buscar'
import { enHoraLocal } from '../../packing/fechas'
import type { Procedimientos } from '../../procedure'
import { aceptada, below, post, rechazar } from '../../route'
import type { Parada } from './records'

/**
 * The working day runs from 6:00 to 6:00, not from midnight.
 */
const HORA_INICIO_JORNADA = 6

/**
 * A finished stop counts as missing, so it can be neither edited nor finished a second time.
 */
const paradaDe = ({ paradas }: Datos, id: number) =>
  paradas.find(({ Id, finalizada }) => Id === id && !finalizada) ?? rechazar('La parada ya no existe.')

const activas = (datos: Datos, cumple: (parada: Parada) => boolean) =>
  datos.paradas
    .filter(parada => !parada.finalizada && cumple(parada))
    .map(({ Id, idLinea, idMotivo, FechaInicio, FechaFin }): LineaProduccionPeriodoInactividad => ({
      Id,
      LineaProduccion: { Id: idLinea },
      LineaProduccionMotivoParada: porId(datos.motivosParada, idMotivo) ?? null,
      FechaInicio,
      FechaFin,
    }))

export const rutasParadas = below('/api/Produccion', [
  post<ParadaGuardada>('/SaveProductionLineStop', ({ datos, body }) => {
    // The values are built before anything is written, so a failure in looking up the line leaves
    // the stored stop as it was.
    const valores = {
      idLinea: lineaDe(datos, body.LineaProduccion.Id).Id,
      idMotivo: body.LineaProduccionMotivoParada.Id,
      FechaInicio: enHoraLocal(body.FechaInicio),
      FechaFin: body.FechaFin ? enHoraLocal(body.FechaFin) : FECHA_VACIA,
    }
    // An Id of 0 or none means a new stop. An existing one is changed in place and keeps its Id
    // and its flag.
    if (body.Id) Object.assign(paradaDe(datos, body.Id), valores)
    else datos.paradas.push({ Id: siguienteId(datos), ...valores, finalizada: false })
    return aceptada()
  }),

  post('/FinishProductionLineStop', ({ datos, numero }) => {
    paradaDe(datos, numero('stopId')).finalizada = true
    return aceptada()
  }),
])

export const procedimientosParadas: Procedimientos = {
  APPTILLORA_LineaProduccionMotivoParada: ({ datos }) => datos.motivosParada,

  APPTILLORA_LineaProduccionPeriodosInactividadActivos: ({ datos, parametro }) =>
    activas(datos, ({ idLinea }) => idsDe(parametro('idsLineasProduccion')).includes(idLinea)),

  APPTILLORA_LineaProduccionPeriodosInactividadActivosXJornada({ datos, parametro }) {
    // The day arrives as day/month/year and is turned round to year-month-day, which dayjs reads
    // as local midnight.
    const inicio = dayjs(parametro('fechaJornada').split('/').reverse().join('-')).hour(HORA_INICIO_JORNADA)
    // This tests for overlap, not for the starting day: a stop from 5:00 to 7:00 belongs to two
    // working days. One that ends at exactly 6:00 belongs just to the earlier day.
    return activas(
      datos,
      ({ idLinea, FechaInicio, FechaFin }) =>
        idLinea === Number(parametro('idLineaProduccion')) &&
        inicio.add(1, 'day').isAfter(FechaInicio) &&
        (FechaFin === FECHA_VACIA || inicio.isBefore(FechaFin)),
    )
  },
}
