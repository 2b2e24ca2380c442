import type { Articulo } from './articulo'
import type { TipoEnvasadoElementoProduccion } from './envasado'
import type { PedidoPlanificadoParaPaletizado } from './pedido'

/** What is packed: of a composed article, its component of type "Producto". */
export const productoDePedido = ({ Producto }: Pick<PedidoPlanificadoParaPaletizado, 'Producto'>) =>
  Producto?.Composicion?.Componentes?.find(({ Componente }) => Componente?.TipoArticulo === 'Producto')
    ?.Componente ?? Producto

/** The ERP may report what is packed by its component, or as the composed article. */
export const isProductoDePedido = (
  pedido: Pick<PedidoPlanificadoParaPaletizado, 'Producto'>,
  { Id }: Pick<Articulo, 'Id'>,
) => [pedido.Producto, productoDePedido(pedido)].some(producto => producto?.Id === Id)

/** The packaging as it was ordered, whatever the point has made of it since. */
export const envasadoDePedido = (
  pedido: PedidoPlanificadoParaPaletizado,
): TipoEnvasadoElementoProduccion => ({
  Id: 0,
  Pale: pedido.Pale,
  Articulo: productoDePedido(pedido),
  Envase: pedido.Envase,
  Marca: pedido.Marca,
  EnvasesPorPale: pedido.CantidadEnvasesPorPalet,
})

/** Whether the point packs otherwise than ordered. The comparison ends at the first part that either side lacks. */
export function tieneEnvasadoModificado(pedido: PedidoPlanificadoParaPaletizado) {
  const envasado = pedido.TipoEnvasadoElementoProduccion
  if (!envasado || !pedido.Producto || !envasado.Articulo) return false
  if (!isProductoDePedido(pedido, envasado.Articulo)) return true
  for (const [ordenado, enUso] of [
    [pedido.Envase, envasado.Envase],
    [pedido.Pale, envasado.Pale],
    [pedido.Marca, envasado.Marca],
  ]) {
    if (!ordenado || !enUso) return false
    if (ordenado.Id !== enUso.Id) return true
  }
  return pedido.CantidadEnvasesPorPalet !== envasado.EnvasesPorPale
}
