/*
 * Records stock counts and carries them over to the stock. `contar` notes the counted quantity
 * beside the stock of that moment, `regularizar` sets the stock to what was counted, and
 * `eliminar` sets it back to the noted figure if that had been done. A count keeps no id of its
 * stock line: `lineaContada` finds it again each time by the key from `claveDe`.
 */
import type { RecuentoExistencia } from '@tillora/common/almacen'
import type { Datos } from '../../data'
import { comoAcumulado, poner, todasLasExistencias, tomar, type Existente } from '../../packing/almacen'
import { paleDe, porId, quitar, redondear, siguienteId, ubicacionDe } from '../../packing/buscar'
import type { LineaExistencia } from '../../packing/tipos'
import { rechazar } from '../../route'

type Mercancia = Pick<LineaExistencia, 'Articulo' | 'Partida' | 'PartidaOrigen' | 'Lote' | 'NumeroSerie'>

export interface Recuento {
  Id: number
  /** "YYYY-MM-DD". */
  dia: string
  mercancia: Mercancia
  /**
   * 0 when neither a location nor a pallet with one was sent.
   */
  idUbicacion: number
  /**
   * 0 for stock that is on no pallet.
   */
  idPale: number
  /** The stock when it was counted. */
  existencias: number
  contado: number
  /**
   * Once true, `contado` is fixed, and deleting the count has to undo its effect on the stock.
   */
  regularizado: boolean
  /** In a closed period: the count cannot be deleted. */
  cerrado?: boolean
}

/** The app writes a day in several ways. */
export function diaDe(fecha: string) {
  // "05/03/2024" is split and reversed into "2024-03-05", while "2024-03-05T10:00" is only cut.
  // Nothing is padded, so day and month need two digits to match other days.
  const partes = fecha.slice(0, 10).split(/[-/]/)
  return (partes[0]?.length === 4 ? partes : partes.reverse()).join('-')
}

/**
 * Missing parts become empty text: article 7 on pallet 12 in location 3 gives "7,,,,12,3". A
 * pallet that has moved since therefore has another key.
 */
export const claveDe = ({ linea, pale, Ubicacion }: Existente) =>
  [linea.Articulo.Id, linea.Lote?.Id, linea.Partida?.Id, linea.NumeroSerie, pale?.Id, Ubicacion?.Id].join()

/**
 * The line's `Id` is that of the count, so it must not be used to take stock.
 */
export const comoExistente = (datos: Datos, recuento: Recuento): Existente => ({
  linea: { ...recuento.mercancia, Id: recuento.Id, Cantidad: recuento.existencias },
  pale: porId(datos.pales, recuento.idPale) ?? null,
  Ubicacion: ubicacionDe(datos, recuento.idUbicacion),
})

export const comoRecuento = (datos: Datos, recuento: Recuento): RecuentoExistencia => ({
  ...comoAcumulado(comoExistente(datos, recuento)),
  Partida: null,
  FechaRecuento: `${recuento.dia}T00:00:00`,
  CantidadExistencias: recuento.existencias,
  CantidadRecontada: recuento.contado,
  Regularizado: recuento.regularizado,
})

function lineaContada(datos: Datos, recuento: Recuento) {
  const clave = claveDe(comoExistente(datos, recuento))
  return todasLasExistencias(datos).find(existente => claveDe(existente) === clave)?.linea
}

export const recuentoDe = ({ recuentos }: Datos, id: number) =>
  porId(recuentos, id) ?? rechazar('El recuento ya no existe.')

/** `Id` 0 makes a count, any other changes it. */
export function contar(datos: Datos, enviado: RecuentoExistencia) {
  // Written as a negation so that NaN and a missing quantity are refused as well.
  if (!(enviado.CantidadRecontada >= 0)) rechazar('La cantidad contada no puede ser negativa.')
  if (enviado.Id) {
    const recuento = recuentoDe(datos, enviado.Id)
    if (recuento.regularizado) rechazar('El recuento ya está regularizado.')
    // Only the counted figure changes; `existencias` stays as it was at the first count.
    return Object.assign(recuento, { contado: enviado.CantidadRecontada })
  }

  const recuento: Recuento = {
    Id: siguienteId(datos),
    dia: diaDe(enviado.FechaRecuento),
    mercancia: {
      Articulo: porId(datos.articulos, enviado.Articulo.Id) ?? rechazar('El artículo no existe.'),
      Partida: porId(datos.partidas, enviado.Partida?.Id ?? 0) ?? null,
      Lote: enviado.Lote,
      NumeroSerie: enviado.NumeroSerie ?? '',
    },
    idUbicacion: (enviado.Ubicacion ?? enviado.UnidadContenedora?.Ubicacion)?.Id ?? 0,
    idPale: enviado.UnidadContenedora?.Id ?? 0,
    existencias: 0,
    contado: enviado.CantidadRecontada,
    regularizado: false,
  }
  // The count has to exist before its stock can be looked up, since the key is made from it; hence
  // the 0 above. Without a matching line it stays 0.
  const linea = lineaContada(datos, recuento)
  recuento.existencias = linea?.Cantidad ?? 0
  recuento.mercancia.PartidaOrigen = linea?.PartidaOrigen
  datos.recuentos.push(recuento)
  return recuento
}

function fijarExistencias(datos: Datos, recuento: Recuento, cantidad: number) {
  const linea = lineaContada(datos, recuento)
  const diferencia = redondear(cantidad - (linea?.Cantidad ?? 0))
  const destino = recuento.idPale ? paleDe(datos, recuento.idPale) : ubicacionDe(datos, recuento.idUbicacion)
  // With 10 in stock, a target of 7 takes 3 from the line and one of 12 puts 2 more. Without a
  // line the whole quantity is put, and a negative target also goes through `poner`. Equal figures
  // do nothing.
  if (linea && diferencia < 0 && cantidad >= 0) tomar(datos, linea.Id, -diferencia)
  else if (diferencia) poner(datos, { ...recuento.mercancia, Cantidad: diferencia }, destino)
}

export function regularizar(datos: Datos, recuento: Recuento) {
  if (recuento.regularizado) return
  fijarExistencias(datos, recuento, recuento.contado)
  // Set last, so a failed stock change leaves the count open.
  recuento.regularizado = true
}

export function eliminar(datos: Datos, id: number) {
  const recuento = recuentoDe(datos, id)
  if (recuento.cerrado)
    rechazar(`El recuento de ${recuento.mercancia.Articulo.Nombre} es de un periodo cerrado.`)
  // Sets the stock to the noted quantity itself, not back by a difference: 10 counted as 7 becomes
  // 10 again.
  if (recuento.regularizado) fijarExistencias(datos, recuento, recuento.existencias)
  quitar(datos.recuentos, recuento)
}
