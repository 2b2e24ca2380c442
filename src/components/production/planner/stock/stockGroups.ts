import type { CantidadPorArticulo } from '@tillora/common/production/existencias'
import type { ArticuloComponente } from '@tillora/common/traceability/articulo'

export interface StockGroup {
  Id: number
  name: string
  items: CantidadPorArticulo[]
  totalQuantity: number
}

const quantityOf = ({ Cantidad }: CantidadPorArticulo) => Cantidad ?? 0

/** Groups and their rows stand largest first. Rows without the record that they are grouped by are left out. */
export function stockGroups(rows: CantidadPorArticulo[], by: 'Articulo' | 'Ubicacion') {
  const groups = new Map<number, StockGroup>()
  for (const row of rows) {
    const { Id, Nombre = '' } = row[by] ?? {}
    if (!Id) continue
    const group = groups.get(Id) ?? { Id, name: Nombre, items: [], totalQuantity: 0 }
    group.items.push(row)
    group.totalQuantity += quantityOf(row)
    groups.set(Id, group)
  }
  for (const { items } of groups.values()) items.sort((a, b) => quantityOf(b) - quantityOf(a))
  return [...groups.values()].sort((a, b) => b.totalQuantity - a.totalQuantity || a.Id - b.Id)
}

export const materialsOf = (components: ArticuloComponente[]) => [
  ...new Map(
    components.flatMap(({ Componente }) => (Componente?.Id ? [[Componente.Id, Componente]] : [])),
  ).values(),
]

/** A material of which the warehouse has nothing gets no row from the ERP, and is the one that matters most. */
export function materialGroups(rows: CantidadPorArticulo[], components: ArticuloComponente[]) {
  const groups = stockGroups(rows, 'Articulo')
  const lacking = materialsOf(components).filter(({ Id }) => !groups.some(group => group.Id === Id))
  return [
    ...groups,
    ...lacking.map(({ Id, Nombre }): StockGroup => ({ Id, name: Nombre, items: [], totalQuantity: 0 })),
  ]
}

/** Sums of decimal quantities are off by a hair, and exactly enough is enough. */
const TOLERANCE = 1e-6

/** Never for a material that is no part of the composition. */
export function isEnough(
  { Id, totalQuantity }: StockGroup,
  components: ArticuloComponente[],
  packages: number,
  pending: number,
) {
  const uses = components.filter(({ Componente }) => Componente?.Id === Id)
  const need = uses.reduce((sum, { Cantidad = 0 }) => sum + Cantidad * packages, 0)
  return uses.length > 0 && totalQuantity - pending - need >= -TOLERANCE
}
