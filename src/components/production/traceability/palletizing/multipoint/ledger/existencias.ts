import { groupBy } from '@tillora/common/objects'
import type { Existencia } from '@tillora/common/traceability/pale'

const ofTipo = (existencias: Existencia[], tipo: string) =>
  existencias.filter(({ Articulo }) => Articulo?.TipoArticulo === tipo)

/** Emptied lines may still be listed. */
const withoutEmpty = (existencias: Existencia[]) => existencias.filter(({ Cantidad }) => Cantidad)

const sum = (existencias: Existencia[]) => existencias.reduce((total, { Cantidad }) => total + Cantidad, 0)

export const contenidoOf = (existencias: Existencia[]) => ({
  envases: sum(ofTipo(existencias, 'Envase')),
  kilos: sum(ofTipo(existencias, 'Producto')),
})

/**
 * The products of one batch with their containers: the lines come in the same order, or else the products share the
 * containers by their kilos, so that nothing counts twice.
 */
function pairLines(productos: Existencia[], envases: Existencia[]) {
  const filled = withoutEmpty(envases)
  const inOrder = [filled, envases].find(({ length }) => length === productos.length)
  if (inOrder) return productos.map((producto, n) => ({ producto, envase: inOrder[n]! }))
  return filled.flatMap(envase => {
    const upTo = (n: number) =>
      Math.round((Math.ceil(envase.Cantidad) * sum(productos.slice(0, n))) / sum(productos))
    return productos.map((producto, n) => ({
      producto: { ...producto, Cantidad: producto.Cantidad * (envase.Cantidad / sum(filled)) },
      envase: { ...envase, Cantidad: upTo(n + 1) - upTo(n) },
    }))
  })
}

/**
 * A made pallet's stock lines as a packaging, which is that of its first product, and as goods. Undefined unless each
 * product has its container: what is not taken over would leave the stock with the finish.
 */
export function breakDownExistencias(existencias: Existencia[]) {
  const envases = groupBy(ofTipo(existencias, 'Envase'), ({ Partida }) => Partida?.Id)
  const productos = groupBy(withoutEmpty(ofTipo(existencias, 'Producto')), ({ Partida }) => Partida?.Id)
  const mercancia = []
  for (const [idPartida, ofPartida] of productos) {
    const pairs = pairLines(ofPartida, envases.get(idPartida) ?? [])
    if (!pairs.length) return undefined
    for (const { producto, envase } of pairs) {
      const Partida = producto.PartidaOrigen ?? producto.Partida
      if (!Partida) return undefined
      mercancia.push({
        Partida,
        CantidadEnvases: Math.ceil(envase.Cantidad),
        CantidadKilos: producto.Cantidad,
        TipoEnvasado: { Articulo: producto.Articulo, Envase: envase.Articulo },
        MovimientoDeRetrabajo: true,
      })
    }
  }
  if (!mercancia[0]) return undefined
  return {
    envasado: { ...mercancia[0].TipoEnvasado, Pale: ofTipo(existencias, 'Palet')[0]?.Articulo ?? null },
    mercancia,
  }
}
