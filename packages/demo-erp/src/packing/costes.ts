/*
 * Records when the costs of an order start, pause, resume and stop, and offers these steps as
 * routes. Each cost record holds stretches of work, and `FECHA_VACIA` as an end date means that
 * the record or stretch is still open. `iniciarCostes` must come first: the other steps go through
 * `costeAbierto`, which refuses costs that were not started or are finished.
 */
import { FECHA_VACIA } from '@tillora/common/entidad'
import { lineaPedidoDe, porId } from './buscar'
import { ahora } from './fechas'
import { palesDeLinea } from './reservas'
import { aceptada, below, get, rechazar } from '../route'
import { partesDelId } from './planificacion'
import type { Casa } from './seeds'

export function iniciarCostes(datos: Casa, Id: number, FechaInicio = ahora()) {
  if (!datos.lineasPedido.some(linea => linea.idOrdenProduccion === partesDelId(Id).idOrden))
    rechazar('El parte de producción no existe.')
  if (porId(datos.costes, Id)) rechazar('Los costes del pedido ya se han iniciado.')
  datos.costes.push({ Id, FechaInicio, FechaFinal: FECHA_VACIA, tramos: [{ FechaFinReal: FECHA_VACIA }] })
}

/**
 * There is no flag for a pause: costs are paused when the record is open but its last stretch has
 * ended. The `!` holds because `iniciarCostes` creates each record with one stretch.
 */
function costeAbierto(datos: Casa, id: number) {
  const coste = porId(datos.costes, id) ?? rechazar('Los costes del pedido no se han iniciado.')
  if (coste.FechaFinal !== FECHA_VACIA) rechazar('Los costes del pedido ya se han finalizado.')
  const tramo = coste.tramos.at(-1)!
  return { coste, tramo, enPausa: tramo.FechaFinReal !== FECHA_VACIA }
}

export const rutasCostes = below('/api/Produccion/GestionPedidos', [
  get('/IniciarCostesPedido', ({ datos, numero }) => {
    iniciarCostes(datos, numero('IdParteProduccionReal'))
    return aceptada()
  }),

  get('/PausarCostesPedido', ({ datos, numero }) => {
    const { tramo, enPausa } = costeAbierto(datos, numero('idPartesProduccionReal'))
    if (enPausa) rechazar('Los costes del pedido ya están pausados.')
    tramo.FechaFinReal = ahora()
    return aceptada()
  }),

  get('/ReanudarCostesPedido', ({ datos, numero }) => {
    const { coste, enPausa } = costeAbierto(datos, numero('idParteProduccionReal'))
    if (!enPausa) rechazar('Los costes del pedido no están pausados.')
    // The ended stretch stays as it is, so one pause and one resumption leave two stretches, the
    // second open.
    coste.tramos.push({ FechaFinReal: FECHA_VACIA })
    return aceptada()
  }),

  get('/DetenerCostesPedido', ({ datos, numero }) => {
    const { coste, tramo, enPausa } = costeAbierto(datos, numero('IdParteProduccionReal'))
    coste.FechaFinal = ahora()
    // Paused costs keep the moment of the pause as the end of their last stretch.
    if (!enPausa) tramo.FechaFinReal = coste.FechaFinal
    return aceptada()
  }),

  get('/ComprobarSiTodosLosPalesYEnvasesDeLaLineaPedidoHanSidoReservadoAlPedido', ({ datos, numero }) => {
    const linea = lineaPedidoDe(datos, numero('idLineaPedidoVenta'))
    return aceptada(palesDeLinea(datos, linea.Id).length >= linea.pales)
  }),
])
