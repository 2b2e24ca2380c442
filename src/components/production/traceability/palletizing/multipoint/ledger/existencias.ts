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
 * A made pallet's stock lines as a packaging and as goods. Undefined when its first product has no container,
 * since that product decides the packaging. Any other product without one is left out: `isIncomplete`.
 */
export function breakDownExistencias(existencias: Existencia[]) {
  const pairs = pairLines(existencias)
  const productos = ofTipo(existencias, 'Producto').map(producto => {
    const envase = pairs?.get(producto)
    const Partida = producto.PartidaOrigen ?? producto.Partida
    if (!envase || !Partida) return undefined
    return {
      Partida,
      CantidadEnvases: Math.ceil(envase.Cantidad),
      CantidadKilos: producto.Cantidad,
      TipoEnvasado: { Articulo: producto.Articulo, Envase: envase.Articulo },
      MovimientoDeRetrabajo: true,
    }
  })
  if (!productos[0]) return undefined
  return {
    envasado: { ...productos[0].TipoEnvasado, Pale: ofTipo(existencias, 'Palet')[0]?.Articulo ?? null },
    mercancia: productos.filter(producto => !!producto),
    isIncomplete: productos.includes(undefined),
  }
}
