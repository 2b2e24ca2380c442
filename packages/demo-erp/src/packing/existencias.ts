/*
 * Works out what a pallet holds and weighs, and fills it with goods. A pallet's stock is a flat
 * list in which products, containers and the pallet itself are lines told apart by article type,
 * so the figures come from filtering by type and summing. Stock lines also name their batch, from
 * which the last functions tell what is left of it and what was packed.
 */
import type { Articulo } from '@tillora/common/traceability/articulo'
import type { Existencia } from '@tillora/common/traceability/pale'
import type { Partida } from '@tillora/common/traceability/partida'
import type { Casa } from './seeds'
import { fichaDe, redondear, siguienteId, sumar, type TIPOS_ARTICULO } from './buscar'
import type { Pale } from './tipos'

/**
 * `envases` and `kilos` are totals for these goods, and `kilos` is net, without the containers'
 * own weight.
 */
export interface Mercancia {
  Producto: Articulo
  Envase: Articulo
  Partida: Partida | null
  envases: number
  kilos: number
}

export const existenciasDe = ({ Existencias }: Pale, tipo: (typeof TIPOS_ARTICULO)[number]) =>
  Existencias.filter(({ Articulo }) => Articulo.TipoArticulo === tipo)

export const envasesDe = (pale: Pale) => sumar(existenciasDe(pale, 'Envase'), ({ Cantidad }) => Cantidad)

/** Also once it has been shipped. */
export const envasesHechosDe = (pale: Pale) =>
  envasesDe({ ...pale, Existencias: pale.expedido ?? pale.Existencias })

export const kilosDe = (pale: Pale) => sumar(existenciasDe(pale, 'Producto'), ({ Cantidad }) => Cantidad)

export const pesoBrutoDe = (pale: Pale) => sumar(pale.Existencias, ({ PesoBruto }) => PesoBruto ?? 0)

export const esMixto = (pale: Pale) =>
  new Set(existenciasDe(pale, 'Producto').map(({ Articulo }) => Articulo.Id)).size > 1

export const taraDe = (casa: Casa, { Id }: Articulo) => fichaDe(casa, Id)?.tara ?? 0

/** The product lines carry the gross weight, each by its share of the kilos. */
export function pesar(pale: Pale, pesoBruto: number) {
  const productos = existenciasDe(pale, 'Producto')
  // The 1 avoids a division by zero: if no line has kilos, the last one gets the whole weight.
  const kilos = kilosDe(pale) || 1
  let resto = pesoBruto
  for (const linea of productos) {
    // The last line takes what is left, so that rounding loses nothing: 100 over three equal lines
    // gives 33.333, 33.333 and 33.334.
    const parte = linea === productos.at(-1) ? resto : (pesoBruto * linea.Cantidad) / kilos
    linea.PesoBruto = redondear(parte)
    resto -= linea.PesoBruto
  }
}

/** Replaces the pallet's stock: a product and a container line for each of the goods, and one for the pallet. */
export function cargar(casa: Casa, pale: Pale, tipoPale: Articulo, mercancias: Mercancia[]) {
  const linea = (Articulo: Articulo, Partida: Partida | null, Cantidad: number): Existencia => ({
    Id: siguienteId(casa),
    Articulo,
    Partida,
    PartidaOrigen: null,
    Cantidad: redondear(Cantidad),
    PesoBruto: 0,
  })
  pale.Existencias = [
    ...mercancias.flatMap(({ Producto, Envase, Partida, envases, kilos }) => [
      { ...linea(Producto, Partida, kilos), CantidadEnvases: envases },
      linea(Envase, Partida, envases),
    ]),
    linea(tipoPale, null, 1),
  ]
  // Ten kilos in 2 containers of 0.5 each, on a pallet of 20, make a gross weight of 31. `pesar`
  // reads the lines from the pallet, so the new stock has to be in place first.
  const carga = sumar(mercancias, ({ Envase, envases, kilos }) => kilos + envases * taraDe(casa, Envase))
  pesar(pale, carga + taraDe(casa, tipoPale))
}

/**
 * The batch of origin goes before the line's own, so goods that have both count only for their
 * origin.
 */
const deLaPartida = (lineas: Existencia[], idPartida: number) =>
  lineas.filter(linea => (linea.PartidaOrigen ?? linea.Partida)?.Id === idPartida)

/** What is left of a batch on the pallets in which it came in. */
export const existenciasDePartida = ({ pales }: Casa, idPartida: number) =>
  pales.flatMap(pale => (pale.idPunto ? [] : deLaPartida(pale.Existencias, idPartida)))

/**
 * Counts pallets with an `idPunto`, which `existenciasDePartida` leaves out. Shipped ones count
 * too, by the stock they had, and container lines of the batch add nothing.
 */
export const kilosConfeccionados = ({ pales }: Casa, idPartida: number) =>
  sumar(
    pales.flatMap(pale => (pale.idPunto ? deLaPartida(pale.expedido ?? pale.Existencias, idPartida) : [])),
    ({ Articulo, Cantidad }) => (Articulo.TipoArticulo === 'Producto' ? Cantidad : 0),
  )
