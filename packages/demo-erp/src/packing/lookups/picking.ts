/*
 * Lists the order lines that leave on a given day, with the containers reserved for each and the
 * total needed. Each line is turned into a row first, because the filter by state compares those
 * two figures.
 */
import type { FiltroPicking, LineaPedidoVentaPicking } from '@tillora/common/traceability/picking'
import dayjs from 'dayjs'
import { aceptada, get } from '../../route'
import { envasesDeLinea } from '../reservas'
import { comoLineaPedidoVenta } from '../respuestasPedido'
import type { Casa } from '../seeds'
import type { LineaPedido } from '../tipos'

/** What each `EstadoLineaPedido` asks for: 0 nothing reserved, 1 a part, 2 all. */
const ESTADOS = [[0], [1], [2], [0, 1], [0, 1, 2]]

/**
 * The container total is derived: 3 pallets of 40 containers give 120.
 */
const comoFila = (casa: Casa, linea: LineaPedido): LineaPedidoVentaPicking => ({
  LineaPedidoVenta: comoLineaPedidoVenta(casa, linea),
  EnvasesReservados: envasesDeLinea(casa, linea.Id),
  CantidadEnvasesTotales: linea.pales * linea.envasado.EnvasesPorPale,
  CantidadPalesTotales: linea.pales,
  Marca: linea.envasado.Marca ?? null,
})

/**
 * Out of 120 containers, 0 reserved gives state 0, 50 gives 1 and 120 or more gives 2. A line that
 * needs none counts as fully reserved.
 */
const estadoDe = ({ EnvasesReservados, CantidadEnvasesTotales }: LineaPedidoVentaPicking) =>
  EnvasesReservados >= CantidadEnvasesTotales ? 2 : Math.sign(EnvasesReservados)

/** The order lines that leave on a day. */
export const rutaLineasParaPicking = get('/api/Picking/LineasPedidoVentaParaPicking', ({ datos, query }) => {
  // `filtros` is a JSON array of which only the first element is read; an empty text makes the
  // parse throw. `FechaConsulta` is compared as text, so month and day must come without leading
  // zeros. An `EstadoLineaPedido` outside the table gives no rows.
  const [{ FechaConsulta, EstadoLineaPedido }]: [FiltroPicking] = JSON.parse(query.filtros ?? '')
  return aceptada(
    datos.lineasPedido
      .filter(({ PedidoVenta }) => dayjs(PedidoVenta.FechaSalida).format('YYYY/M/D') === FechaConsulta)
      .map(linea => comoFila(datos, linea))
      .filter(fila => ESTADOS[EstadoLineaPedido]?.includes(estadoDe(fila))),
  )
})
