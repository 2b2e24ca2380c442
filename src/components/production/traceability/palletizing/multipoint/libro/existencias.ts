import type { Existencia } from '@tillora/common/traceability/pale'

/**
 * A made pallet's stock lines as a packaging and as goods. Undefined when its first product has no container,
 * since that product decides the packaging. Any other product without one is left out: `incompleto`.
 */
export function desglosarExistencias(existencias: Existencia[]) {
  const deTipo = (tipo: string) => existencias.filter(({ Articulo }) => Articulo?.TipoArticulo === tipo)
  const productos = deTipo('Producto').map(producto => {
    const envase = deTipo('Envase').find(({ Partida }) => Partida?.Id === producto.Partida?.Id)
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
    envasado: { ...productos[0].TipoEnvasado, Pale: deTipo('Palet')[0]?.Articulo ?? null },
    mercancia: productos.filter(producto => !!producto),
    incompleto: productos.includes(undefined),
  }
}
