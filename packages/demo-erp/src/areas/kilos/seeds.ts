/*
 * Adds a juicing line, two batches of field fruit with their receptions, and three records of
 * fruit used on that line.
 */
import { FECHA_VACIA } from '@tillora/common/entidad'
import type { Datos } from '../../data'
import { hoyHaceMinutos } from '../../packing/fechas'
import { PRODUCTOS } from '../../packing/seeds/articulos'
import { linea } from '../../packing/seeds/lineas'
import { partida, recibir } from '../../packing/seeds/partidas'

export function sembrarKilos(datos: Datos) {
  const LineaProduccion = linea(145, 'Exprimidora', 'Exprimidora', { PuntosDeVolcado: [] })
  const [naranja, limon] = [partida(4511, PRODUCTOS.navelinaCampo), partida(4512, PRODUCTOS.limonCampo)]
  datos.lineas.push(LineaProduccion)
  datos.partidas.push(naranja, limon)
  recibir(datos, '45511', 4511, 36)
  recibir(datos, '45512', 4512, 24)

  // The last two figures are the minutes back to the start and to the end. Each use starts where
  // the one before it ends (150 to 70, 70 to 35), and the third has no end, so it stays open.
  const usos = [
    [naranja, naranja.Articulo!, 2340, 150, 70],
    [null, PRODUCTOS.pomeloGranel, 415.5, 70, 35],
    [limon, limon.Articulo!, 468, 35],
  ] as const
  datos.registrosKilos = usos.map(([Partida, Articulo, Cantidad, desde, hasta], n) => ({
    Id: 45001 + n,
    LineaProduccion,
    Partida,
    Articulo,
    Cantidad,
    FechaInicioProduccion: hoyHaceMinutos(desde),
    FechaFinProduccion: hasta ? hoyHaceMinutos(hasta) : FECHA_VACIA,
  }))
}
