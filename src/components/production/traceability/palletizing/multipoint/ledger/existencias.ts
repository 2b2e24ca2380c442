import { groupBy } from '@tillora/common/objects'
import type { Existencia } from '@tillora/common/traceability/pale'

const ofTipo = (existencias: Existencia[], tipo: string) =>
  existencias.filter(({ Articulo }) => Articulo?.TipoArticulo === tipo)

const sum = (existencias: Existencia[]) => existencias.reduce((total, { Cantidad }) => total + Cantidad, 0)

export const contenidoOf = (existencias: Existencia[]) => ({
  envases: sum(ofTipo(existencias, 'Envase')),
  kilos: sum(ofTipo(existencias, 'Producto')),
})

/**
 * The container line of each product line: within a batch they come in the same order. Undefined when a batch has more
 * of one than of the other, and nothing says which belong together.
 */
function pairLines(existencias: Existencia[]) {
  const envases = groupBy(ofTipo(existencias, 'Envase'), ({ Partida }) => Partida?.Id)
  const pairs = new Map<Existencia, Existencia | undefined>()
  for (const [idPartida, productos] of groupBy(
    ofTipo(existencias, 'Producto'),
    ({ Partida }) => Partida?.Id,
  )) {
    const own = envases.get(idPartida) ?? []
    if (own.length && own.length !== productos.length) return undefined
    productos.forEach((producto, n) => pairs.set(producto, own[n]))
  }
  return pairs
}

/**
 * A made pallet's stock lines as a packaging, which is that of its first product, and as goods. Undefined unless each
 * product has its container: what is not taken over would leave the stock with the finish.
 */
export function breakDownExistencias(existencias: Existencia[]) {
  const pairs = pairLines(existencias)
  const productos = ofTipo(existencias, 'Producto')
  const mercancia = productos.flatMap(producto => {
    const envase = pairs?.get(producto)
    const Partida = producto.PartidaOrigen ?? producto.Partida
    if (!envase || !Partida) return []
    return {
      Partida,
      CantidadEnvases: Math.ceil(envase.Cantidad),
      CantidadKilos: producto.Cantidad,
      TipoEnvasado: { Articulo: producto.Articulo, Envase: envase.Articulo },
      MovimientoDeRetrabajo: true,
    }
  })
  if (!mercancia[0] || mercancia.length < productos.length) return undefined
  return {
    envasado: { ...mercancia[0].TipoEnvasado, Pale: ofTipo(existencias, 'Palet')[0]?.Articulo ?? null },
    mercancia,
  }
}
