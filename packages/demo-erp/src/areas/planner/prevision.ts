/*
 * Estimates when a line's planned orders will be finished, and how far the running ones are ahead
 * or behind. The forecast chains the plans of a line in order, each starting where the previous
 * one ended, and lays the work over the shift hours. Performance compares the containers on
 * reserved pallets with what the elapsed time should have yielded. Both use the same fixed hourly
 * rate, while the historical procedures just look up stored yields.
 */
import { TipoCalculoRendimiento } from '@tillora/common/enumsProduccion'
import type { EstimacionTrabajo, IntervaloAfectado } from '@tillora/common/production/estimacion'
import type { EstimacionRendimientoParteProduccion } from '@tillora/common/traceability/planificacion'
import dayjs, { type Dayjs } from 'dayjs'
import type { Datos } from '../../data'
import { lineaPedidoDe, porId } from '../../packing/buscar'
import { enHoraLocal } from '../../packing/fechas'
import { idParteDe, planificacionesDeLinea, registroDePlanificacion } from '../../packing/planificacion'
import { palesDeLinea } from '../../packing/reservas'
import type { LineaPedido } from '../../packing/tipos'
import type { Llamada, Procedimientos } from '../../procedure'
import { aceptada, get, rechazar } from '../../route'
import type { Historico } from './records'
import { comoLineaPedido, nombreDeLinea } from './respuestas'

export const OPERARIOS_OPTIMOS = 4

/**
 * Any type other than Historico gets 360.
 */
const envasesPorHora = (tipoCalculo: number) => (tipoCalculo === TipoCalculoRendimiento.Historico ? 320 : 360)

/**
 * Multiplies by the container count in the order's packaging, not by what the pallets actually
 * hold.
 */
const envasesHechos = (datos: Datos, { Id, envasado }: LineaPedido) =>
  palesDeLinea(datos, Id).length * envasado.EnvasesPorPale

/** The work from `inicio` on, cut where the shift ends and taken up again when the next one begins. */
function intervalosDe(inicio: Dayjs, segundos: number, { desde, hasta }: { desde: number; hasta: number }) {
  // Two hours from 21:00 in a shift from 6 to 22 give three intervals: work until 22:00, a pause
  // until 6:00, and work until 7:00. With no seconds to do, the list is empty and the end equals
  // the start.
  const intervalos: IntervaloAfectado[] = []
  let momento = inicio
  let quedan = segundos
  while (quedan > 0) {
    const dia = momento.startOf('day')
    // The closing hour is excluded, so 22:00 itself already belongs to the pause.
    const Productivo = momento.hour() >= desde && momento.hour() < hasta
    // Work ends when it is done or when the shift closes, whichever comes first. A pause before
    // opening lasts until the same day's opening, and one after closing until the next day's.
    const fin = Productivo
      ? momento.add(Math.min(quedan, dia.hour(hasta).diff(momento, 'second')), 'second')
      : dia.add(momento.hour() < desde ? 0 : 1, 'day').hour(desde)
    // Pauses move the clock but use up no work. The loop therefore ends only if the shift has some
    // length.
    if (Productivo) quedan -= fin.diff(momento, 'second')
    intervalos.push({
      Id: intervalos.length + 1,
      Productivo,
      FechaInicio: enHoraLocal(momento),
      FechaFin: enHoraLocal(fin),
    })
    momento = fin
  }
  return { intervalos, fin: momento }
}

/** The orders of the line's points one after another, from now. */
function previsionDe(datos: Datos, idLinea: number, tipoCalculo: number): EstimacionTrabajo {
  // The fallback goes by position, so the general entry has to stay first in turnosLinea.
  const turno = datos.turnosLinea.find(fila => fila.idLinea === idLinea) ?? datos.turnosLinea[0]
  // A shift that closes at or before its opening hour would have no productive time, and
  // intervalosDe would loop for ever.
  if (!turno || turno.hasta <= turno.desde) rechazar('La línea no tiene calendario de turnos.')

  // The callback below moves this on, so the order of the plans decides their dates.
  let momento = dayjs().startOf('second')
  let horas = 0
  const EstimacionTrabajoLineaPedido = planificacionesDeLinea(datos, idLinea).map(planificacion => {
    const linea = lineaPedidoDe(datos, planificacion.idLineaPedido)
    const restantes = planificacion.CantidadPalet * linea.envasado.EnvasesPorPale
    // For 4 pallets of 40, 160 containers at 320 an hour take 0.5 hours, or 1800 seconds.
    const duracion = restantes / envasesPorHora(tipoCalculo)
    const { intervalos, fin } = intervalosDe(momento, Math.ceil(duracion * 3600), turno)
    horas += duracion
    momento = fin
    // The estimated start is that of the first productive interval, so an order taken up at 23:00
    // shows the next opening hour. It is undefined when nothing remains.
    return {
      Id: linea.Id,
      Orden: linea.Orden,
      LineaPedidoVenta: comoLineaPedido(linea),
      PuntoPaletizado: { Id: planificacion.idPunto },
      EnvasesReservadosLineaPedido: envasesHechos(datos, linea),
      EnvasesRestantesLineaPedido: restantes,
      FechaInicioEstimada: intervalos.find(({ Productivo }) => Productivo)?.FechaInicio,
      FechaFinEstimadaLineaPedido: enHoraLocal(fin),
      NroOperariosOptimos: OPERARIOS_OPTIMOS,
      // An order line that is planned at two points has intervals of its own at each.
      IntervalosAfectados: intervalos.map(intervalo => ({
        ...intervalo,
        Id: planificacion.Id * 100 + intervalo.Id,
      })),
    }
  })
  // 8 hours of work against a shift from 6 to 22 is 50 percent. More work than one shift holds
  // gives over 100.
  const PorcentajeOcupacion = (horas * 100) / (turno.hasta - turno.desde)
  return {
    EstimacionTrabajoLineaProduccion: { Id: idLinea, LineaProduccion: { Id: idLinea }, PorcentajeOcupacion },
    EstimacionTrabajoLineaPedido,
  }
}

/** What should be done by now follows from when its costs were started; before that it has no situation. */
function rendimientoDe(datos: Datos, linea: LineaPedido, idLinea: number, tipoCalculo: number) {
  // The target is the whole order line, even when just part of it is made on this line.
  const [hechos, previstos] = [envasesHechos(datos, linea), linea.pales * linea.envasado.EnvasesPorPale]
  const coste = porId(datos.costes, idParteDe(linea, idLinea))
  const horas = coste ? dayjs().diff(coste.FechaInicio, 'hour', true) : 0
  const real = Math.round((hechos * 100) / previstos)
  // Capped at 100, because time goes on after the planned quantity should be ready.
  const estimado = Math.min(Math.round((horas * envasesPorHora(tipoCalculo) * 100) / previstos), 100)
  // With 120 of 400 containers made after one hour at 360, the real figure is 30, the estimate 90,
  // and the gap of 60 gives 2. Gaps of exactly 10 and 40 still fall in the lower step. Without a
  // cost record the estimate is 0, so the result is 0 too.
  const situacion = estimado - real > 40 ? 2 : estimado - real > 10 ? 1 : 0
  return {
    LineaPedidoVenta: { Id: linea.Id },
    PorcentajeRealCompletado: real,
    PorcentajeEstimadoCompletado: estimado,
    CantidadEnvasesProducidos: hechos,
    CantidadEnvasesPrevistos: previstos,
    TipoSituacionColor: (['Verde', 'Naranja', 'Rojo'] as const)[situacion],
    LineaProduccionPedidoSituacion: coste && { TipoLineaProduccionPedidoSituacion: situacion },
  } satisfies EstimacionRendimientoParteProduccion
}

export const rutasRendimientos = [
  get(
    '/api/Produccion/GestionPedidos/RendimientosEstimadosLineasPedidosActivosDeXLineaProduccion',
    ({ datos, numero }) => {
      const idLinea = numero('idLineaProduccion')
      // Plans that have a record count as active. An order line planned at two points turns up
      // twice here, and the Set below removes the repeat by object identity, so it relies on
      // lineaPedidoDe returning the same object.
      const activas = planificacionesDeLinea(datos, idLinea)
        .filter(fila => registroDePlanificacion(datos, fila))
        .map(fila => lineaPedidoDe(datos, fila.idLineaPedido))
      return aceptada(
        [...new Set(activas)].map(linea =>
          rendimientoDe(datos, linea, idLinea, numero('tipoCalculoRendimiento')),
        ),
      )
    },
  ),
]

/**
 * Builds one handler for each field, so the product and family look-ups share a body and differ in
 * one key.
 */
const historicoPor =
  (campo: 'idArticulo' | 'idFamilia') =>
  ({ datos, parametro }: Llamada) => {
    // The key serves both as the field of the record and as the name of the parameter.
    const coincide = (fila: Historico, clave: typeof campo | 'idEnvase') =>
      fila[clave] === Number(parametro(clave))
    return datos.historicos
      .filter(fila => coincide(fila, campo) && coincide(fila, 'idEnvase'))
      .map(({ idLinea, NroOperariosOptimos, MediaEnvaseHoraOperario }) => ({
        LineaProduccion: nombreDeLinea(datos, idLinea),
        NroOperariosOptimos,
        MediaEnvaseHoraOperario,
      }))
  }

export const procedimientosPrevision: Procedimientos = {
  APPTILLORA_PrevisionFinPedidosXLineaProduccion: ({ datos, parametro }) => [
    previsionDe(datos, Number(parametro('idLineaProduccion')), Number(parametro('tipoCalculoRendimiento'))),
  ],
  APPTILLORA_RendimientoSegunHistoricoProducto: historicoPor('idArticulo'),
  APPTILLORA_RendimientoSegunHistoricoFamilia: historicoPor('idFamilia'),
}
