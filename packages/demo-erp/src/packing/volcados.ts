/*
 * Picks the dumps of a house by line, by point and by product. The selections build on one
 * another: volcadosEnUso narrows volcadosDePunto, which narrows volcadosDeLinea, so the order set
 * there holds in the others too.
 */
import type { Articulo } from '@tillora/common/traceability/articulo'
import { FECHA_VACIA } from '@tillora/common/entidad'
import type { Casa } from './seeds'
import { lineaDe, lineaDelPunto, partidaDe, porId } from './buscar'
import type { Volcado } from './tipos'

export const esActivo = ({ FechaFin }: Volcado) => FechaFin === FECHA_VACIA

export const puntoVolcadoDe = ({ lineas }: Casa, id: number) =>
  porId(
    lineas.flatMap(linea => linea.PuntosDeVolcado ?? []),
    id,
  )!

/** Newest first, also of several in one second. */
export function volcadosDeLinea(casa: Casa, idLinea: number) {
  const puntos = lineaDe(casa, idLinea).PuntosDeVolcado ?? []
  // The filter gives a new array, so the sort leaves casa.volcados in its own order.
  return casa.volcados
    .filter(({ idPuntoVolcado }) => porId(puntos, idPuntoVolcado))
    .sort((a, b) => b.FechaInicio.localeCompare(a.FechaInicio) || b.Id - a.Id)
}

export function volcadosDePunto(casa: Casa, idPunto: number) {
  // A point with no rows in alimentaciones takes the dumps of its whole line; one with rows takes
  // just those of the dump points they name.
  const propios = casa.alimentaciones
    .filter(fila => fila.idPunto === idPunto)
    .map(fila => fila.idPuntoVolcado)
  return volcadosDeLinea(casa, lineaDelPunto(casa, idPunto).Id).filter(
    ({ idPuntoVolcado }) => !propios.length || propios.includes(idPuntoVolcado),
  )
}

export const esGenerico = (casa: Casa, { Familia }: Articulo) =>
  casa.idsFamiliasGenericas.includes(Familia?.Id ?? 0)

/** Whether the product can be packed from the batch. */
export function sirvePara(casa: Casa, idPartida: number, producto: Articulo) {
  // A generic product is compared one level up, by the parent families; another needs the very
  // same family.
  const familia = partidaDe(casa, idPartida).Articulo?.Familia
  return esGenerico(casa, producto)
    ? familia?.FamiliaNivelSuperior?.Id === producto.Familia?.FamiliaNivelSuperior?.Id
    : familia?.Id === producto.Familia?.Id
}

/** The dumps from which the point is packing the product now. */
export const volcadosEnUso = (casa: Casa, idPunto: number, producto: Articulo) =>
  volcadosDePunto(casa, idPunto).filter(
    volcado => esActivo(volcado) && !volcado.fueraUso && sirvePara(casa, volcado.idPartida, producto),
  )
