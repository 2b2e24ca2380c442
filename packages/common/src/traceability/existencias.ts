import { TipoArticulo } from '../enums'
import type { Articulo } from './articulo'
import type { Existencia } from './pale'

type Tipo = keyof typeof TipoArticulo

/** The ERP gives an article's type now by its name, now by its number, now by that number as text. */
export const isOfTipo = (articulo: Pick<Articulo, 'TipoArticulo'> | null | undefined, tipo: Tipo) =>
  [tipo, `${TipoArticulo[tipo]}`].includes(`${articulo?.TipoArticulo}`)

/** A pallet's stock lines of one type. */
export const existenciasOf = (pale: { Existencias?: Existencia[] | null }, tipo: Tipo) =>
  pale.Existencias?.filter(({ Articulo }) => isOfTipo(Articulo, tipo)) ?? []

/** A pallet's containers, or the kilos of its product. */
export const cantidadOf = (pale: { Existencias?: Existencia[] | null }, tipo: Tipo) =>
  existenciasOf(pale, tipo).reduce((sum, { Cantidad }) => sum + Number(Cantidad), 0)

/** Whether a product in stock is what an order asks for. Of a composed article the stock holds the component. */
export const isOrdered = ({ Id }: Articulo, ordered?: Partial<Articulo> | null) =>
  Id === ordered?.Id ||
  !!ordered?.Composicion?.Componentes?.some(
    ({ Componente }) => isOfTipo(Componente, 'Producto') && Componente.Id === Id,
  )
