/*
 * Holds the lookups and record shapes that the other dumping routes build on. A stored dump keeps
 * only the quantities still on the line, and its recoveries are separate rows. From the two,
 * entradasDe rebuilds the history and colaDe merges several dumps into one queue, while
 * comoRecuperable shows just what remains.
 */
import type { ColaVolcado, ElementoRecuperable } from '@tillora/common/traceability/volcado'
import type { Datos } from '../../data'
import { partidaDe, porId, redondear, sumar } from '../../packing/buscar'
import { kilosDe } from '../../packing/existencias'
import type { Volcado } from '../../packing/tipos'
import { rechazar } from '../../route'

export const VOLCADO = '/api/Trazabilidad/Volcado'

export const volcadoDe = ({ volcados }: Datos, id: number) =>
  porId(volcados, id) ?? rechazar('El volcado no existe.')

/**
 * The line is found through its list of points; a line without such a list counts as having none.
 */
export const lineaDelVolcador = ({ lineas }: Datos, idPunto: number) =>
  lineas.find(linea => porId(linea.PuntosDeVolcado ?? [], idPunto)) ??
  rechazar('El punto de volcado no existe.')

export function comprobarVolcadorDeLinea(datos: Datos, idPunto: number, idLinea: number) {
  if (lineaDelVolcador(datos, idPunto).Id !== idLinea)
    rechazar('El punto de volcado no pertenece a la línea.')
}

/**
 * The dates are compared as text, so they must share one format. On equal dates the higher Id
 * comes first.
 */
export const recientesPrimero = (a: { Id: number; FechaInicio: string }, b: typeof a) =>
  b.FechaInicio.localeCompare(a.FechaInicio) || b.Id - a.Id

/**
 * filter makes a new array, so sorting leaves the store's order alone. The dumps inside are the
 * stored ones, so a caller that changes one changes the store.
 */
export const volcadosEn = ({ volcados }: Datos, idPunto: number) =>
  volcados.filter(({ idPuntoVolcado }) => idPuntoVolcado === idPunto).sort(recientesPrimero)

/**
 * An order line that is no longer found is skipped. With no Serie, Numero 204 and Orden 2 the text
 * is "/204-2".
 */
const pedidosDe = ({ lineasPedido }: Datos, { pedidos }: Volcado) =>
  pedidos
    .flatMap(({ idLineaPedido }) => porId(lineasPedido, idLineaPedido) ?? [])
    .map(({ PedidoVenta: { Serie, Numero }, Orden }) => `${Serie ?? ''}/${Numero}-${Orden}`)
    .join(', ')

/** With the quantities that are still on the line. */
export function comoRecuperable(datos: Datos, volcado: Volcado): ElementoRecuperable {
  const { Id, FechaInicio, FechaFin, Lote } = volcado
  const Partida = partidaDe(datos, volcado.idPartida)
  // A dump made without a pallet finds none here, and so goes out as a 'Partida' with no
  // NumeroSerie.
  const pale = porId(datos.pales, volcado.idPale)
  // The destrío pallet is reached through its row in destrios; without one the lookup uses id 0
  // and CantidadDestrio is 0.
  const destrio = porId(datos.pales, datos.destrios.find(({ idVolcado }) => idVolcado === Id)?.idPale ?? 0)
  return {
    Id,
    FechaInicio,
    FechaFin,
    Lote,
    Partida,
    IdPartida: Partida.Id,
    IdentificadorPartida: `${Partida.Serie}/${Partida.Numero}`,
    Serie: Partida.Serie,
    SeriePartida: Partida.Serie,
    Numero: Partida.Numero,
    IdUnidadLogistica: volcado.idPale,
    NumeroSerie: pale?.NumeroSerie ?? null,
    TipoEntidadVolcada: pale ? 'NumeroSerie' : 'Partida',
    ArticuloNumeroSerieVolcado: pale ? { NumeroSerie: pale.NumeroSerie } : null,
    DatosOrigen: pale?.DatosOrigen ?? [],
    DatosOrigenUnidadLogistica: pale?.DatosOrigen ?? null,
    Producto: Partida.Articulo,
    DescripcionArticulo: Partida.Articulo?.Nombre ?? '',
    FamiliaArticulo: Partida.Articulo?.Familia,
    CantidadEnvases: volcado.envases,
    Cantidad: volcado.kilos,
    LineasPedidoVentaRelacionadas: pedidosDe(datos, volcado),
    ArticuloNumeroSerieDestrio: destrio ? { NumeroSerie: destrio.NumeroSerie } : null,
    CantidadDestrio: destrio ? kilosDe(destrio) : 0,
  }
}

/** The dump as it was made, and a negative entry for each of its recoveries. */
export function entradasDe(datos: Datos, volcado: Volcado): ColaVolcado[] {
  const entrada = comoRecuperable(datos, volcado)
  // Recoveries have already been taken off the dump, so they are added back to show it as made. If
  // 6 of 36 envases were recovered, the dump stores 30; the entries read 36 and -6, which add up
  // to 30 again. A negative entry has the recovery's Id and date and the dump's other fields.
  const recuperaciones = datos.recuperaciones.filter(({ idVolcado }) => idVolcado === volcado.Id)
  return [
    {
      ...entrada,
      CantidadEnvases: volcado.envases + sumar(recuperaciones, fila => fila.envases),
      Cantidad: redondear(volcado.kilos + sumar(recuperaciones, fila => fila.kilos)),
    },
    ...recuperaciones.map(({ Id, Fecha, envases, kilos }) => ({
      ...entrada,
      Id,
      FechaInicio: Fecha,
      CantidadEnvases: -envases,
      Cantidad: -kilos,
    })),
  ]
}

/**
 * Sorting again is needed because recoveries carry their own dates and may fall between other
 * dumps.
 */
export const colaDe = (datos: Datos, volcados: Volcado[]) =>
  volcados.flatMap(volcado => entradasDe(datos, volcado)).sort(recientesPrimero)
