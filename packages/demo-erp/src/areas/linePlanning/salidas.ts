/*
 * Reports the outputs of a production line: the point and order line each is tied to, the lot
 * being dumped there and the containers produced so far. It also switches outputs on and off and
 * ties them to points. The lot history of a point is derived from its dumps, and serves both the
 * current lot of an output and the list of lots for a working day.
 */
import { groupBy } from '@tillora/common/objects'
import type {
  CantidadProducidaEnPunto,
  SalidaDeLinea,
  SalidaProduccion,
} from '@tillora/common/traceability/salida'
import type { LoteVolcado } from '@tillora/common/traceability/volcado'
import dayjs from 'dayjs'
import type { Datos } from '../../data'
import { cajasDelPale, idsDe, lineaDe, lineaPedidoDe, porId, puntoDe, registroEn } from '../../packing/buscar'
import { planificacionesDe } from '../../packing/planificacion'
import { comoLineaPedidoVenta } from '../../packing/respuestasPedido'
import type { Salida } from '../../packing/tipos'
import { esActivo, volcadosDePunto } from '../../packing/volcados'
import { aceptada, below, get, post, rechazada } from '../../route'

/** Newest first. */
const lotesDe = (datos: Datos, idPunto: number) =>
  [...groupBy(volcadosDePunto(datos, idPunto), ({ Lote }) => Lote?.Id).values()].flatMap(
    (suyos): LoteVolcado[] => {
      // A lot dumped several times becomes one span, from the start of its last entry here to the
      // end of its first: dumps from 10 to 11 and from 8 to 9 give 8 to 11.
      const { Lote, FechaFin } = suyos[0]!
      // The ERP writes an open end as null or as the empty date.
      const sigueAbierto = suyos.slice(1).some(esActivo)
      // Dumps without a lot form a group of their own, which is dropped. One older dump still
      // active is enough to leave the whole span open.
      return Lote
        ? [{ Lote, FechaInicio: suyos.at(-1)!.FechaInicio, FechaFin: sigueAbierto ? null : FechaFin }]
        : []
    },
  )

function comoSalida(datos: Datos, salida: Salida): SalidaDeLinea {
  // An output may lack a state and a packaging, so the reply falls back to false and null.
  const { Id, DescripcionCorta, idPunto, idLineaPedido, enProduccion = false, envasado = null } = salida
  const linea = porId(datos.lineasPedido, idLineaPedido ?? 0)
  return {
    SalidaProduccion: {
      Id,
      DescripcionCorta,
      PuntoPaletizadoRelacionado: idPunto ? puntoDe(datos, idPunto) : null,
      EnProduccion: enProduccion,
    },
    LineaPedidoVenta: linea ? comoLineaPedidoVenta(datos, linea) : null,
    TipoEnvasado: envasado,
    LoteActual: (idPunto && lotesDe(datos, idPunto)[0]?.Lote) || null,
  }
}

function cambiar(
  datos: Datos,
  { Id, EnProduccion, PuntoPaletizadoRelacionado: punto }: SalidaProduccion,
  esRelacion: boolean,
) {
  const salida = porId(datos.salidas, Id)
  if (!salida) return rechazada('La salida no existe.')
  // Switching on or off changes nothing else. To change the point, the output must be out of
  // production unless the point stays the same, and the new point must belong to its line. Sending
  // no point unties an idle output.
  if (!esRelacion) salida.enProduccion = EnProduccion
  else if (salida.enProduccion && salida.idPunto !== punto?.Id)
    return rechazada(`${salida.DescripcionCorta} está en producción: desactívela antes.`)
  else if (punto && !porId(lineaDe(datos, salida.idLinea).PuntosDePaletizado ?? [], punto.Id))
    return rechazada('El punto de paletizado no pertenece a la línea.')
  else salida.idPunto = punto?.Id
  return aceptada()
}

/**
 * Gives one entry or none, so the caller's flatMap leaves out points with neither a pallet in
 * progress nor a plan.
 */
function cantidadesDe(datos: Datos, Id: number): CantidadProducidaEnPunto[] {
  const [registro, [planificacion]] = [registroEn(datos, Id), planificacionesDe(datos, Id)]
  // The pallet in progress decides the packaging; the first plan is used only when there is none.
  const envasado =
    registro?.envasado ?? (planificacion && lineaPedidoDe(datos, planificacion.idLineaPedido).envasado)
  if (!envasado) return []
  // A count of 0 is kept as it is. Only a point without any count falls back to the boxes on its
  // pallet.
  const contados = datos.envasesContados.find(({ idPunto }) => idPunto === Id)?.envases
  return [
    {
      PuntoPaletizado: { Id },
      CantidadEnvasesReservadosPuntoPaletizado:
        contados ?? (registro ? cajasDelPale(datos, registro.idPale).length : 0),
      CantidadEnvasesPorPale: envasado.EnvasesPorPale,
    },
  ]
}

/**
 * Updates are applied one after another, each with its own verdict, so a refused one does not undo
 * those before it. Of the dumped lots, those without an end, with an end earlier than their start
 * or ended on the working day are returned. The middle test covers an empty date stored as the
 * end.
 */
export const rutasSalidas = below('/api/Trazabilidad', [
  get('/Paletizado/ObtenerSalidasProduccionXLineaProduccion', ({ datos, numero }) =>
    datos.salidas
      .filter(({ idLinea }) => idLinea === numero('idLineaProduccion'))
      .map(salida => comoSalida(datos, salida)),
  ),

  post<SalidaProduccion[]>('/Paletizado/ActualizarSalidaProduccion', ({ datos, body, numero }) =>
    body.map(salida => cambiar(datos, salida, numero('accion') === 1)),
  ),

  get('/Paletizado/ObtenerCantidadesProducidasPlanificacionesXPuntosPaletizado', ({ datos, query }) =>
    idsDe(query.idsPuntosPaletizado).flatMap(id => cantidadesDe(datos, id)),
  ),

  get('/Volcado/ObtenerLotesVolcadosParaXPuntoPaletizado', ({ datos, numero, query }) =>
    lotesDe(datos, numero('idPuntoPaletizado')).filter(
      ({ FechaInicio, FechaFin }) =>
        !FechaFin || FechaFin < FechaInicio || dayjs(query.fechaJornada).isSame(FechaFin, 'day'),
    ),
  ),
])
