import { rechazar } from '../route'
import { lineaPedidoDe, siguienteId, sumar } from './buscar'
import { envasesDe, envasesHechosDe } from './existencias'
import type { Casa } from './seeds'
import type { Pale, Reserva } from './tipos'

export const reservasDelPale = ({ reservas }: Casa, idPale: number) =>
  reservas.filter(fila => fila.idPale === idPale)

export const reservasDeLinea = ({ reservas }: Casa, idLineaPedido: number) =>
  reservas.filter(fila => fila.idLineaPedido === idLineaPedido)

/** The pallets that were made for the order line or are reserved for it, shipped ones included. */
export function palesDeLinea(casa: Casa, idLineaPedido: number) {
  const reservados = reservasDeLinea(casa, idLineaPedido).map(({ idPale }) => idPale)
  return casa.pales.filter(
    pale =>
      (pale.expedido ?? pale.Existencias).length &&
      (pale.idLineaPedido === idLineaPedido || reservados.includes(pale.Id)),
  )
}

/** A pallet that was put together for several lines counts for each with its own boxes. */
export const envasesDeLinea = (casa: Casa, idLineaPedido: number) =>
  sumar(palesDeLinea(casa, idLineaPedido), pale =>
    pale.idLineaPedido === idLineaPedido
      ? envasesHechosDe(pale)
      : sumar(
          reservasDeLinea(casa, idLineaPedido).filter(({ idPale }) => idPale === pale.Id),
          ({ envases }) => envases,
        ),
  )

/** The whole pallet, unless `resto` says how many containers. */
export function reservar(casa: Casa, pale: Pale, idLineaPedido: number, resto?: Partial<Reserva>) {
  if (idLineaPedido) lineaPedidoDe(casa, idLineaPedido)
  if (!pale.Existencias.length) rechazar(`El palé ${pale.NumeroSerie} no está en existencias.`)
  if (reservasDelPale(casa, pale.Id).some(fila => fila.idLineaPedido !== idLineaPedido))
    rechazar(`El palé ${pale.NumeroSerie} ya está reservado para otra línea de pedido.`)
  const reserva: Reserva = {
    Id: siguienteId(casa),
    idPale: pale.Id,
    idLineaPedido,
    envases: envasesDe(pale),
    idPaleOrigen: 0,
    ...resto,
  }
  casa.reservas.push(reserva)
  return reserva
}

export function liberar(casa: Casa, { Id }: Pale) {
  casa.reservas = casa.reservas.filter(({ idPale }) => idPale !== Id)
}
