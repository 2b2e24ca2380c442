/*
 * Turns the filter of a count, or one line of it, into the ERP's reads of counts and of stock. The
 * search, the reload and the reads of a single line all go through `idsOf`, and differ in the date
 * text and in whether a missing id is sent as 0 or as null. A line is first made into a `Scope`,
 * so that it takes the same path as a filter.
 */
import type { RecuentoExistencia } from '@tillora/common/almacen'
import { connectionText, type ReadOptions } from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { t } from '@/js/i18n'
import {
  callExistenciasParaRecuento,
  callRecuentoExistencias,
  type IdsDeRecuento,
} from '@/js/services/inventory/procedures'
import { entorno } from '@/js/stores/entorno'
import { formatDate, formatDayToISO } from '@/js/utils/date'
import { countDateTimeText, type InventoryCountFilter } from './recuento'

// The two pages write the date, and a filter that is not set, each in its own way.

type Scope = { date: string } & Record<
  Exclude<keyof InventoryCountFilter, 'date' | 'isDateChosen'>,
  { Id?: number } | null
>

const idsOf = (scope: Scope, none: 0 | null): IdsDeRecuento => ({
  IdArticulo: scope.article?.Id ?? none,
  IdAlmacen: scope.warehouse?.Id ?? none,
  Ubicacion: scope.location?.Id ?? none,
  FamiliaArticulo: scope.articleFamily?.Id ?? none,
  IdUnidadLogistica: scope.logisticUnit?.Id ?? none,
})

/**
 * The article overrides the null of `idsOf` with 0 in every stock read, while the caller picks the
 * form for a missing family. The spread has to come first, or its nulls would win.
 */
const readStock = (scope: Scope, noFamily: 0 | null) =>
  callExistenciasParaRecuento(
    formatDate(scope.date, 'DD/MM/YYYY'),
    {
      ...idsOf(scope, null),
      IdArticulo: scope.article?.Id ?? 0,
      FamiliaArticulo: scope.articleFamily?.Id ?? noFamily,
    },
    entorno()?.Centro?.Id ?? null,
  )

export async function readForSearch(filter: InventoryCountFilter) {
  const counts = await callRecuentoExistencias(formatDayToISO(filter.date), idsOf(filter, 0))
  return { counts, stock: await readStock(filter, null) }
}

export const readCounts = (filter: InventoryCountFilter) =>
  callRecuentoExistencias(countDateTimeText(filter.date), idsOf(filter, null))

/**
 * Both reads run at once, and the stock is listed first so that its request is also started first.
 */
export async function readForReload(filter: InventoryCountFilter) {
  const [stock, counts] = await Promise.all([readStock(filter, 0), readCounts(filter)])
  return { stock, counts }
}

/**
 * The line's own ids narrow the read to its goods. The filter's location only stands in where the
 * line has none, whereas a unit in the filter goes before the line's own.
 */
const scopeOf = (line: RecuentoExistencia, filter: InventoryCountFilter): Scope => ({
  date: filter.date,
  article: line.Articulo,
  warehouse: line.Almacen,
  location: line.Ubicacion ?? filter.location,
  articleFamily: null,
  logisticUnit: filter.logisticUnit ?? line.UnidadContenedora,
})

export const readStockOfLine = (line: RecuentoExistencia, filter: InventoryCountFilter) =>
  readStock(scopeOf(line, filter), 0)

export const readCountsOfLine = (line: RecuentoExistencia, filter: InventoryCountFilter) =>
  callRecuentoExistencias(countDateTimeText(filter.date), idsOf(scopeOf(line, filter), null))

export const countReadOptions = (): ReadOptions => ({
  preloader: t('warehouse.info.loadingCountAndInventory'),
  tellFailure: error =>
    BkNotification.Failure(`${t('warehouse.info.noCountFoundWithTheseFilters')} ${connectionText(error)}`),
})
