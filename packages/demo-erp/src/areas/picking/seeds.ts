/*
 * Fills the demo data with the stock and orders that picking starts from: two orders due out on
 * day 0 at 20:00, and a range of pallets in two packagings of one product. Orders and batches come
 * first, since the pallets refer to the batch and the reservations to the ids of the order lines.
 * The pallets without a reservation differ in quantity, contents or barcode, and the last four are
 * reserved.
 */
import type { Datos } from '../../data'
import { enDias, haceMinutos } from '../../packing/fechas'
import { anadirMercancias, crearPaleDe } from '../../packing/mercancias'
import { crearPale } from '../../packing/pales'
import { anadirLinea, crearPedido } from '../../packing/pedidos'
import { reservar } from '../../packing/reservas'
import { ENVASES, MARCAS, PALETS, PRODUCTOS } from '../../packing/seeds/articulos'
import { cajasDe } from '../../packing/seeds/cajas'
import { CLIENTES } from '../../packing/seeds/clientes'
import { envasado } from '../../packing/seeds/confecciones'
import { partida } from '../../packing/seeds/partidas'
import { UBICACIONES } from '../../packing/seeds/ubicaciones'
import type { Pale } from '../../packing/tipos'

const NARANJA = envasado(4701, PRODUCTOS.laneLate, ENVASES.carton10, PALETS.europeo, MARCAS.laVega, 40)
const MADERA = envasado(4702, PRODUCTOS.laneLate, ENVASES.madera, PALETS.europeo, MARCAS.laVega, 30)

export function sembrar(datos: Datos) {
  const FechaSalida = enDias(0, '20:00')
  const midi = crearPedido(datos, CLIENTES.midi, { Referencia: 'PK-7001', FechaSalida })
  const grunhof = crearPedido(datos, CLIENTES.grunhof, { Referencia: 'PK-7002', FechaSalida })
  const linea = anadirLinea(datos, midi, NARANJA, 3, { Id: 47011 })
  const hermana = anadirLinea(datos, midi, MADERA, 1, { Id: 47012 })
  const ajena = anadirLinea(datos, grunhof, NARANJA, 2, { Id: 47021 })

  const primera = partida(4701, PRODUCTOS.laneLate)
  const segunda = partida(4702, PRODUCTOS.laneLate)
  datos.partidas.push(primera, segunda)

  // 1500 minutes is 25 hours, so these pallets were made more than a day before seeding.
  const enCamara = { Ubicacion: UBICACIONES.camara2, FechaFabricacion: haceMinutos(1500) }
  // resto is spread last, so a caller can override the location, the date or the serial number.
  const pale = (NumeroSerie: string, EnvasesPorPale: number, tipo = NARANJA, resto?: Partial<Pale>) =>
    crearPaleDe(datos, { ...tipo, EnvasesPorPale }, primera, { NumeroSerie, ...enCamara, ...resto })

  pale('47501', 40)
  pale('47502', 25)
  const conCajas = pale('47503', 12)
  // The boxes are copied with the pallet's Id, so the pallet has to exist first.
  datos.cajas.push(...cajasDe(NARANJA, 12).map(caja => ({ ...caja, idPale: conCajas.Id })))
  // 20 containers of the first batch plus 10 of the second put two batches on one pallet.
  anadirMercancias(datos, pale('47504', 20, MADERA), [
    { Producto: MADERA.Articulo, Envase: MADERA.Envase, Partida: segunda, envases: 10, kilos: 113 },
  ])
  pale('47505', 40, NARANJA, { CodigoBarrasPale: '041400384123450000047505' })
  crearPale(datos, { NumeroSerie: '47506' })

  reservar(datos, pale('47511', 30), linea.Id)
  reservar(datos, pale('47512', 30, MADERA), hermana.Id)
  reservar(datos, pale('47513', 40), ajena.Id)
  // 0 matches neither order line seeded above.
  reservar(datos, pale('47514', 16), 0)
}
