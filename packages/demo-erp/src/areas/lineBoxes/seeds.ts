/*
 * Prepares two situations: a field line with pallets in progress and boxes counted by different
 * workers, and a pallet in the yard with boxes to be read onto it. In the first, the line and its
 * pallets must exist before boxes are assigned, because asignarCaja searches the production
 * records.
 */
import type { Datos } from '../../data'
import { porId } from '../../packing/buscar'
import { crearPaleDe } from '../../packing/mercancias'
import { iniciarPale } from '../../packing/pales'
import { ENVASES, MARCAS, PALETS, PRODUCTOS } from '../../packing/seeds/articulos'
import { envasado, ENVASADOS } from '../../packing/seeds/confecciones'
import { linea, punto } from '../../packing/seeds/lineas'
import { partida } from '../../packing/seeds/partidas'
import { UBICACIONES } from '../../packing/seeds/ubicaciones'
import { asignarCaja, crearCaja } from './cajas'

/**
 * The assertion hides a missing worker from the type checker, so the ids given here must exist in
 * datos.trabajadores by then.
 */
const trabajadoresDe = (datos: Datos, ids: readonly number[]) => ids.map(id => porId(datos.trabajadores, id)!)

function sembrarRecoleccion(datos: Datos) {
  const naranja = envasado(45001, PRODUCTOS.navelinaCampo, ENVASES.cajon, PALETS.campo, MARCAS.laVega, 12)
  const limon = envasado(45002, PRODUCTOS.limonCampo, ENVASES.cajon, PALETS.campo, MARCAS.laVega, 4)
  const enPalot = envasado(45003, PRODUCTOS.navelinaCampo, ENVASES.palot, PALETS.campo, MARCAS.laVega, 2)
  const envasados = [naranja, limon, enPalot]
  // A packaging's position links it to its point: naranja gets 451, limon 452 and enPalot 453. The
  // pallets started below use the same sum.
  const PuntosDePaletizado = envasados.map((_, n) => punto(451 + n, `Remolque ${n + 1}`))
  datos.lineas.push(linea(45, 'Huerto La Coma', 'La Coma', { PuntosDeVolcado: [], PuntosDePaletizado }))
  envasados.forEach((tipo, n) => iniciarPale(datos, 451 + n, tipo))

  function contar(
    cuantas: number,
    { Articulo: Producto, Envase }: typeof naranja,
    ids: number[],
    idUsuario = 1,
  ) {
    // One array of workers is shared by all the boxes of a call.
    const Trabajadores = trabajadoresDe(datos, ids)
    return Array.from({ length: cuantas }, () =>
      crearCaja(datos, { Producto, Envase, Trabajadores, idLinea: 45, UsuarioCreacion: { Id: idUsuario } }),
    )
  }
  // Only these eight boxes are offered to a pallet.
  for (const caja of [...contar(4, naranja, [5]), ...contar(4, limon, [6])]) asignarCaja(datos, caja)
  // From here on boxes are created but not assigned, so these nine stay pending. They vary in
  // worker, in user and in having no worker or two.
  contar(3, naranja, [1])
  contar(2, naranja, [2])
  contar(1, naranja, [2], 2)
  contar(1, naranja, [])
  contar(1, limon, [3, 4])
  contar(1, enPalot, [1])
}

function sembrarPaleALeer(datos: Datos) {
  const { Articulo: Producto, Envase, Pale: Palet } = ENVASADOS.expositor
  const partidas = [partida(4501, Producto), partida(4502, Producto)]
  datos.partidas.push(...partidas)
  const pale = crearPaleDe(datos, ENVASADOS.expositor, partidas[0]!, {
    NumeroSerie: '45500',
    Ubicacion: UBICACIONES.playa,
  })
  // Boxes 1 and 2 start on the pallet and the other six on none. Odd boxes have one worker and
  // even ones two, so box 4 has workers 4 and 3. The first batch covers boxes 1 to 4 and the
  // second 5 to 8. They have no idLinea, so the listing by line does not show them.
  for (let n = 1; n <= 8; n++)
    crearCaja(datos, {
      CodigoBarras: `450000000${n}`,
      Producto,
      Envase,
      Palet,
      idPale: n <= 2 ? pale.Id : 0,
      Trabajadores: trabajadoresDe(datos, n % 2 ? [n] : [n, n - 1]),
      DatosPartidaOrigen: [{ ArticuloPartida: { Partida: partidas[n <= 4 ? 0 : 1] } }],
    })
}

export function sembrarCajas(datos: Datos) {
  sembrarRecoleccion(datos)
  sembrarPaleALeer(datos)
}
