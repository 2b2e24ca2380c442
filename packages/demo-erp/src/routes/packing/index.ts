/*
 * Joins the packing routes into one list for the list of the whole ERP. The spreads keep their
 * order, so the master data routes come first and those of elementos last.
 */
import { rutasCajas } from './cajas'
import { rutasElementos } from './elementos'
import { rutasMaestros } from './maestros'
import { rutasMultipunto } from './multipunto'
import { rutasOrigenes } from './origenes'
import { rutasPaleEnCurso } from './paleEnCurso'
import { rutasPales } from './pales'
import { rutasPartidas } from './partidas'
import { rutasPedidos } from './pedidos'

export const rutasConfeccion = [
  ...rutasMaestros,
  ...rutasPedidos,
  ...rutasPaleEnCurso,
  ...rutasPales,
  ...rutasMultipunto,
  ...rutasCajas,
  ...rutasOrigenes,
  ...rutasPartidas,
  ...rutasElementos,
]
