import type { ExistenciaParaRecuento, RecuentoExistencia, UnidadDeRecuento } from '@tillora/common/almacen'
import { findRecord } from '@tillora/common/entidad'
import type { Almacen } from '@tillora/common/entorno'
import type { Articulo, FamiliaArticulo } from '@tillora/common/traceability/articulo'
import type { Lote } from '@tillora/common/traceability/partida'
import type { Ubicacion } from '@tillora/common/traceability/ubicacion'
import dayjs from 'dayjs'
import { TextoLogitudMaxima } from '@/js/common/BkChainSupport'
import { t } from '@/js/i18n'
import type { UnidadLogistica } from '@/js/services/inventory/procedures'
import { formatDate } from '@/js/utils/date'
import { joinNames } from '@/js/utils/joinNames'

export interface InventoryCountFilter {
  warehouse: Almacen | null
  location: Ubicacion | null
  articleFamily: FamiliaArticulo | null
  article: Articulo | null
  logisticUnit: UnidadLogistica | null
  /** ISO text in UTC. */
  date: string
  /** Otherwise it is today: what is counted in the morning must not be booked on the evening before. */
  isDateChosen?: boolean
}

export interface CountLine extends RecuentoExistencia {
  /** A stored count. Otherwise it is a stock line, and its `Id` is that line's. */
  eRec: boolean
  checked?: boolean
}

export interface CountGroup {
  Id: 'eSin' | 'eRec' | 'eReg'
  /** A getter, so that it follows the language. */
  readonly NombreAgrupacion: string
  items: CountLine[]
}

export const emptyFilter = (): InventoryCountFilter => ({
  warehouse: null,
  location: null,
  articleFamily: null,
  article: null,
  logisticUnit: null,
  date: new Date().toISOString(),
})

const midnightOf = (date: string) => dayjs(date).startOf('day').toDate()

export const countDateText = (date: string) => formatDate(date, 'YYYY/MM/DD')

/** The time is in the device's format, which may hold special blanks. */
export const countDateTimeText = (date: string) =>
  `${countDateText(date)} ${midnightOf(date).toLocaleTimeString().replace(/\s/g, ' ')}`

export function groupLines(
  counts: RecuentoExistencia[],
  stock: ExistenciaParaRecuento[],
  date: string,
): CountGroup[] {
  const notCounted = {
    eRec: false,
    Regularizado: null,
    CantidadRecontada: 0,
    FechaRecuento: midnightOf(date).toLocaleString(),
  }
  const counted = counts.map(line => ({ ...line, eRec: true }))
  return [
    {
      Id: 'eSin',
      get NombreAgrupacion() {
        return t('warehouse.labels.statusNoRecount')
      },
      items: stock.map(line => ({ ...line, ...notCounted, CantidadExistencias: line.Cantidad })),
    },
    {
      Id: 'eRec',
      get NombreAgrupacion() {
        return t('warehouse.labels.statusCounted')
      },
      items: counted.filter(line => !line.Regularizado),
    },
    {
      Id: 'eReg',
      get NombreAgrupacion() {
        return t('warehouse.labels.statusRegularized')
      },
      items: counted.filter(line => line.Regularizado),
    },
  ]
}

/** The props of a quantity field for this article. */
export function quantityRuleOf(articulo?: Articulo | null) {
  const decimals = articulo?.PrecisionCantidades ?? 0
  return { decimals, step: Number(`1e-${decimals}`), max: Number.MAX_SAFE_INTEGER }
}

/** Goods with a serial number are there, or they are not. */
export const countRuleOf = ({ NumeroSerie, Articulo }: CountLine) =>
  NumeroSerie ? { decimals: 0, step: 1, max: 1 } : quantityRuleOf(Articulo)

export function startQuantityOf(line: CountLine, isBlind: boolean) {
  const known = line.eRec ? line.CantidadRecontada : line.CantidadExistencias
  return isBlind ? 0 : Math.max(0, Math.min(known, countRuleOf(line).max))
}

export const namesOf = ({ Articulo, Lote, UnidadContenedora, NumeroSerie }: RecuentoExistencia) =>
  joinNames(Articulo?.Nombre, Lote?.Codigo, UnidadContenedora?.NumeroSerie, NumeroSerie)

/** What an action or its outcome is about. */
export const namesOfAll = (lines: RecuentoExistencia[]) =>
  TextoLogitudMaxima(lines.map(namesOf).join(', '), 80)

/** Whether the line, read again, is as it was. */
export const isUnchanged = (line: CountLine, linesNow: CountLine[]) =>
  linesNow.some(
    ({ Id, eRec, CantidadExistencias, CantidadRecontada }) =>
      Id === line.Id &&
      eRec === line.eRec &&
      CantidadExistencias === line.CantidadExistencias &&
      CantidadRecontada === line.CantidadRecontada,
  )

type Goods = Pick<ExistenciaParaRecuento, 'Lote' | 'UnidadContenedora' | 'NumeroSerie'>

/** A record with `Id` 0 is none. */
const sameOrNone = (a?: { Id?: number } | null, b?: { Id?: number } | null) => (a?.Id || 0) === (b?.Id || 0)

const isSameGoods = (a: Goods, b: Goods) =>
  sameOrNone(a.Lote, b.Lote) &&
  sameOrNone(a.UnidadContenedora, b.UnidadContenedora) &&
  (a.NumeroSerie ?? '').trim() === (b.NumeroSerie ?? '').trim()

type Line = Goods & Pick<ExistenciaParaRecuento, 'Articulo' | 'Partida'>

const isSameLine = (a: Line, b: Line) =>
  a.Articulo.Id === b.Articulo.Id && isSameGoods(a, b) && sameOrNone(a.Partida, b.Partida)

/** Of a count that lacks the lot or batch of its stock line, nothing speaks against it. */
function mayBeOf(count: Line, line: Line) {
  const marksOf = ({ Articulo, Lote, UnidadContenedora, Partida, NumeroSerie }: Line) =>
    [Articulo.Id, Lote?.Id, UnidadContenedora?.Id, Partida?.Id, NumeroSerie?.trim()] as const
  const own = marksOf(line)
  return marksOf(count).every((value, at) => !value || !own[at] || value === own[at])
}

/**
 * Whether the ERP has what was sent, undefined when that cannot be told. A count need not keep the lot and batch of its
 * stock line, so a new one is known by its `Id`.
 */
export function isStored(
  sent: RecuentoExistencia,
  before: RecuentoExistencia[],
  now: RecuentoExistencia[],
  isRegularized: boolean,
) {
  const isDone = ({ CantidadRecontada, Regularizado }: RecuentoExistencia) =>
    CantidadRecontada === sent.CantidadRecontada && (!isRegularized || !!Regularizado)
  if (sent.Id) return now.some(count => count.Id === sent.Id && isDone(count))
  const made = now.filter(count => mayBeOf(count, sent) && !findRecord(before, count))
  return made.some(isDone) || (made.length ? undefined : false)
}

/** A count need not keep the batch of its stock line. */
const isCountOf = (count: Line, line: Line) =>
  isSameLine(count.Partida?.Id ? count : { ...count, Partida: line.Partida }, line)

/** The goods' count that is not `listed`, as another device has made it since. */
export const countMadeSince = (line: Line, counts: RecuentoExistencia[], listed: CountLine[]) =>
  counts.find(count => isCountOf(count, line) && !listed.some(({ eRec, Id }) => eRec && Id === count.Id))

/**
 * `stock` is a fresh read for the line's article. Goods that it no longer lists may be counted.
 * A stored count has the stock of its own time, so the stock `listed` with it is what has to be the same.
 */
export function hasStockChanged(
  line: CountLine,
  stock: ExistenciaParaRecuento[],
  listed: ExistenciaParaRecuento[],
) {
  const amountsIn = (lines: ExistenciaParaRecuento[]) =>
    lines
      .filter(other => (line.eRec ? isCountOf : isSameLine)(line, other))
      .map(({ Cantidad }) => Cantidad)
      .sort()
      .join()
  const now = amountsIn(stock)
  return !!now && now !== amountsIn(line.eRec ? listed : [line])
}

export function countOf(
  { checked, ...line }: CountLine,
  CantidadRecontada: number,
  { date, location }: InventoryCountFilter,
): RecuentoExistencia {
  return {
    ...line,
    Id: line.eRec ? line.Id : 0,
    CantidadRecontada,
    FechaRecuento: countDateTimeText(date),
    UnidadContenedora: { ...line.UnidadContenedora, Ubicacion: location && { Id: location.Id } },
  }
}

export interface NewGoods {
  articulo: Articulo
  lote: Lote | null
  unidad: UnidadDeRecuento | null
  numeroSerie: string
}

/** Only what the article asks for. */
const goodsOf = ({ articulo, lote, unidad, numeroSerie }: NewGoods): Goods => ({
  Lote: articulo.PeticionLote ? lote : null,
  UnidadContenedora: articulo.PeticionNumeroSerie ? null : unidad,
  NumeroSerie: (articulo.PeticionNumeroSerie && numeroSerie) || null,
})

export const isCounted = (goods: NewGoods, counted: CountLine[]) =>
  counted.some(line => line.Articulo.Id === goods.articulo.Id && isSameGoods(line, goodsOf(goods)))

export function newCountOf(
  goods: NewGoods,
  quantity: number,
  { date, warehouse, location }: InventoryCountFilter,
): RecuentoExistencia {
  const { UnidadContenedora, ...rest } = goodsOf(goods)
  return {
    ...rest,
    Id: 0,
    FechaRecuento: countDateText(date),
    Articulo: goods.articulo,
    Almacen: warehouse,
    Cantidad: quantity,
    CantidadExistencias: 0,
    CantidadRecontada: quantity,
    UnidadContenedora: { Id: 0, ...UnidadContenedora, Ubicacion: location },
    Partida: null,
  }
}
