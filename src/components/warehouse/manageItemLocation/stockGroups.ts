import { groupBy } from '@tillora/common/objects'
import type { ExistenciaAMover } from '@tillora/common/warehouse/acumulado'
import { t, withColon } from '@/js/i18n'
import { unitOf } from './stockChoice'

export interface StockGroup {
  Id: string | number
  name: string
  items: ExistenciaAMover[]
}

/** Undefined for a line that lacks what the others are grouped by. */
export type Grouping = (linea: ExistenciaAMover) => Omit<StockGroup, 'items'> | undefined

/** In the order of their first lines. Lines that belong to none form a last group without a title. */
export function groupsOf(lineas: ExistenciaAMover[], grouping: Grouping): StockGroup[] {
  return [...groupBy(lineas, linea => grouping(linea)?.Id).values()]
    .map(items => ({ Id: '', name: '', ...grouping(items[0]!), items }))
    .sort((a, b) => Number(a.Id === '') - Number(b.Id === ''))
}

export const byUnit: Grouping = linea => ({
  Id: unitOf(linea),
  name: linea.UnidadContenedora
    ? `${withColon(t('common.logisticsUnit'))} ${linea.UnidadContenedora.NumeroSerie}`
    : `${withColon(t('common.serialNumberShort'))} ${linea.NumeroSerie ?? ''}`,
})

/** Batches are told apart as the user does: by their label. */
export const byPartida: Grouping = ({ Partida }) => {
  const name = Partida && `${withColon(t('common.batch'))} ${Partida.Serie ?? ''}/${Partida.Numero}`
  return name ? { Id: name, name } : undefined
}

const named = (record: { Id: number; Nombre: string } | null) =>
  record ? { Id: record.Id, name: record.Nombre } : undefined

export const byAlmacen: Grouping = ({ Almacen }) => named(Almacen)
export const byUbicacion: Grouping = ({ Ubicacion }) => named(Ubicacion)
export const byArticulo: Grouping = ({ Articulo }) => named(Articulo)
export const byLinea: Grouping = ({ Id, Articulo }) => ({ Id, name: Articulo.Nombre })
export const together: Grouping = () => undefined
