/*
 * Plays a morning of palletizing on a `Casa` that already has its order lines and batches. Pallets
 * are started and finished through `iniciarPale` and `finalizarPale`, then backdated, and some are
 * altered by hand into special cases. The last block starts a pallet at each of ten points and
 * leaves it in progress. It has to follow the finished ones, because `finalizarPale` is told the
 * point and not which pallet to finish.
 */
import type { TipoEnvasadoElementoProduccion } from '@tillora/common/traceability/envasado'
import type { Casa } from './'
import { lineaPedidoDe, partidaDe } from '../buscar'
import { asociarCaja } from '../cajas'
import { cargar, existenciasDe } from '../existencias'
import { hoyHaceMinutos } from '../fechas'
import { finalizarPale, iniciarPale } from '../pales'
import { ENVASES, PALETS, PRODUCTOS } from './articulos'
import { ENVASADOS } from './confecciones'

/** The morning's work, done by the ERP's own rules so that stock and planning agree. */
export function sembrarJornada(casa: Casa) {
  function iniciar(idPunto: number, que: number | TipoEnvasadoElementoProduccion) {
    // A number is the id of an order line, whose packing is then used; a packing record by itself
    // starts a pallet for no order line.
    if (typeof que !== 'number') return iniciarPale(casa, idPunto, que)
    return iniciarPale(casa, idPunto, lineaPedidoDe(casa, que).envasado, que)
  }
  function hacer(idPunto: number, que: number | TipoEnvasadoElementoProduccion, minutos: number) {
    iniciar(idPunto, que)
    // `Object.assign` writes the date on the very object that `finalizarPale` returns and hands it
    // back, so callers can go on to change it.
    return Object.assign(finalizarPale(casa, idPunto), { FechaFabricacion: hoyHaceMinutos(minutos) })
  }
  // Box codes run on from `primera`: 4201000091 with 6 boxes ends at 4201000096, and 6 is a full
  // pallet of `ENVASADOS.expositor`.
  function llenar({ Id }: { Id: number }, primera: number, cuantas: number) {
    for (let n = 0; n < cuantas; n++) asociarCaja(casa, `${primera + n}`, Id)
  }

  hacer(11, ENVASADOS.navelina, 125).Existencias = [] // Shipped already.
  for (const minutos of [98, 74, 47, 21]) hacer(11, 111, minutos)
  for (const minutos of [85, 38]) hacer(12, 121, minutos)
  hacer(13, ENVASADOS.laneLateSegunda, 55)
  const leido = hacer(21, 211, 44)
  llenar(leido, 4201000091, 6)
  hacer(24, 241, 33).tag = '5003'
  hacer(31, 311, 26)

  // The pre-graded pallet's goods stand in a batch of their own, and its last container is not full.
  const precalibrado = hacer(61, { ...ENVASADOS.madera, EnvasesPorPale: 39.2 }, 64)
  // The new values are read before they are assigned, so `PartidaOrigen` gets the old batch and
  // not 197. Lines without a batch stay as they are.
  for (const linea of precalibrado.Existencias.filter(({ Partida }) => Partida))
    Object.assign(linea, { PartidaOrigen: linea.Partida, Partida: partidaDe(casa, 197) })

  // One of its two products has lost its container line.
  const mixto = hacer(62, ENVASADOS.laneLateSegunda, 41)
  cargar(casa, mixto, PALETS.europeo, [
    {
      Producto: PRODUCTOS.laneLateSegunda,
      Envase: ENVASES.carton10,
      Partida: partidaDe(casa, 192),
      envases: 30,
      kilos: 300,
    },
    {
      Producto: PRODUCTOS.clemenvilla,
      Envase: ENVASES.carton10,
      Partida: partidaDe(casa, 193),
      envases: 10,
      kilos: 104,
    },
  ])
  // The second container line is matched by identity; `mixto.Existencias` still holds the full
  // list while the filter runs.
  mixto.Existencias = mixto.Existencias.filter(linea => linea !== existenciasDe(mixto, 'Envase')[1])
  hacer(63, ENVASADOS.laneLate, 29)

  iniciar(12, 121)
  iniciar(13, ENVASADOS.laneLateSegunda)
  iniciar(16, 161)
  // Two boxes of six here, whereas points 25 and 26 below get all six and still stay unfinished.
  llenar(iniciar(21, 211), 4201000071, 2)
  iniciar(22, 221)
  iniciar(23, 231)
  iniciar(24, 241)
  llenar(iniciar(25, 251), 4201000081, 6)
  llenar(iniciar(26, 261), 4202000021, 6)
  iniciar(31, 311)
}
