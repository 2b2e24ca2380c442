import type { Existencia } from '@tillora/common/traceability/pale'

/**
 * A made pallet's stock lines as a packaging and as goods. Undefined when its first product has no container,
 * since that product decides the packaging. Any other product without one is left out: `isIncomplete`.
 */
export function breakDownExistencias(existencias: Existencia[]) {
  const ofTipo = (tipo: string) => existencias.filter(({ Articulo }) => Articulo?.TipoArticulo === tipo)
  const productos = ofTipo('Producto').map(producto => {
    const envase = ofTipo('Envase').find(({ Partida }) => Partida?.Id === producto.Partida?.Id)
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
    envasado: { ...productos[0].TipoEnvasado, Pale: ofTipo('Palet')[0]?.Articulo ?? null },
    mercancia: productos.filter(producto => !!producto),
    isIncomplete: productos.includes(undefined),
  }
}
