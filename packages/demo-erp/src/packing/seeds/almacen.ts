/*
 * Fills the warehouse with empty containers and three reserved pallets, whose order lines must be
 * in `casa` beforehand because they are looked up there.
 */
import type { Casa } from '.'
import { poner } from '../almacen'
import { lineaPedidoDe } from '../buscar'
import { haceMinutos } from '../fechas'
import { crearPaleDe } from '../mercancias'
import { reservar } from '../reservas'
import { ENVASES, PALETS } from './articulos'
import { partida } from './partidas'
import { UBICACIONES } from './ubicaciones'

const { carton, patio, playa, camara2 } = UBICACIONES

/**
 * Article, quantity and place. A container that lies in two places has a row for each.
 */
const SUELTAS = [
  [ENVASES.carton15, 4200, carton],
  [ENVASES.carton15, 336, playa],
  [ENVASES.carton10, 6400, carton],
  [ENVASES.plegable, 1800, patio],
  [ENVASES.madera, 950, patio],
  [ENVASES.cajon, 2700, patio],
  [PALETS.europeo, 310, patio],
  [PALETS.ingles, 85, patio],
] as const

/** Empty containers, and what was packed yesterday and is now put by for an order. */
export function sembrarAlmacen(casa: Casa) {
  for (const [Articulo, Cantidad, Ubicacion] of SUELTAS)
    poner(casa, { Articulo, Partida: null, Cantidad }, Ubicacion)

  for (const [n, idLineaPedido] of [141, 141, 621].entries()) {
    const { envasado } = lineaPedidoDe(casa, idLineaPedido)
    const Partida = partida(1170 + n, envasado.Articulo)
    casa.partidas.push(Partida)
    const pale = crearPaleDe(casa, envasado, Partida, {
      NumeroSerie: `${37_001 + n}`,
      Ubicacion: camara2,
      FechaFabricacion: haceMinutos(20 * 60),
    })
    // Has to follow `crearPaleDe`, as `reservar` refuses a pallet without contents.
    reservar(casa, pale, idLineaPedido)
  }
}
