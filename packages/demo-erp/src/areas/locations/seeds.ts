/*
 * Seeds three cold-store locations and six pallets, all standing in the first one, ready to be
 * moved. Two lemon pallets belong to an order and four juice pallets to none.
 */
import type { Datos } from '../../data'
import { crearPaleDe } from '../../packing/mercancias'
import { anadirLinea, crearPedido } from '../../packing/pedidos'
import { CLIENTES } from '../../packing/seeds/clientes'
import { ENVASADOS } from '../../packing/seeds/confecciones'
import { partida } from '../../packing/seeds/partidas'
import { ubicacion } from '../../packing/seeds/ubicaciones'

/**
 * Shared with the area's records, which close this same location.
 */
export const ID_CERRADA = 44003

export function sembrarUbicaciones(datos: Datos) {
  const Ubicacion = ubicacion(44001, 'ANTE', 'Antesala de frío')
  datos.ubicaciones.push(
    Ubicacion,
    ubicacion(44002, 'TUN-1', 'Túnel de frío 1'),
    ubicacion(ID_CERRADA, 'TUN-2', 'Túnel de frío 2'),
  )

  const { limon, zumo } = ENVASADOS
  const [deLimon, deZumo] = [partida(4401, limon.Articulo), partida(4402, zumo.Articulo)]
  datos.partidas.push(deLimon, deZumo)
  const idLineaPedido = anadirLinea(datos, crearPedido(datos, CLIENTES.duart), limon, 2).Id
  // The order line asks for 2 pallets, and both are made here.
  for (let n = 0; n < 2; n++) crearPaleDe(datos, limon, deLimon, { Ubicacion, idLineaPedido })
  for (let n = 0; n < 4; n++) {
    const [producto] = crearPaleDe(datos, zumo, deZumo, { Ubicacion }).Existencias
    // Marks the first stock row of each juice pallet with the same lot.
    producto!.Lote = { Id: 44001, Codigo: 'Z-4402' }
  }
}
