import { FECHA_VACIA, type ConId } from '@tillora/common/entidad'
import type {
  LineaProduccionArticuloUtilizado,
  NuevoArticuloUtilizado,
} from '@tillora/common/production/materiaPrima'
import type { Subject } from '@/composables/useErpCall'
import { t } from '@/js/i18n'
import { formatDate, formatDayToISO, type DateValue } from '@/js/utils/date'
import { formatNumber } from '@/js/utils/number'

export type KiloRecord = LineaProduccionArticuloUtilizado

export const isOpen = (record: KiloRecord) => record.FechaFinProduccion === FECHA_VACIA

export const dayOf = (date: Date | null) => date && formatDayToISO(date)
export const minuteOf = (moment: DateValue | null) => formatDate(moment, 'YYYY-MM-DD HH:mm')

/** One record of a line, or the one to be created: neither holds up another. */
export const recordSubject = (linea: ConId, record?: ConId): Subject =>
  `linea:${linea.Id}/${record?.Id ?? 'new'}`

export const numberOf = (partida: KiloRecord['Partida']) =>
  partida && `${partida.Serie ?? ''}/${partida.Numero}`

type Described = Pick<KiloRecord, 'Partida' | 'Articulo' | 'Cantidad'>
export const describeRecord = ({ Partida, Articulo, Cantidad }: Described) =>
  [numberOf(Partida), Articulo?.Nombre, `${formatNumber(Cantidad, 3)} ${t('common.kg')}`]
    .filter(Boolean)
    .join(' · ')

const compare = <Value>(a: Value, b: Value) => (a < b ? -1 : Number(a > b))

export const SORTS = {
  // Some starts were entered without their seconds: of one minute, the latest record comes first.
  FechaInicioProduccion: (a, b) =>
    compare(minuteOf(b.FechaInicioProduccion), minuteOf(a.FechaInicioProduccion)) || b.Id - a.Id,
  FechaFinProduccion: (a, b) => compare(b.FechaFinProduccion, a.FechaFinProduccion),
  'Articulo.Nombre': (a, b) => compare(a.Articulo?.Nombre ?? '', b.Articulo?.Nombre ?? ''),
  'Partida.Numero': (a, b) => compare(a.Partida?.Numero ?? Infinity, b.Partida?.Numero ?? Infinity),
} satisfies Record<string, (a: KiloRecord, b: KiloRecord) => number>

export const FILTERS = {
  partida: ({ Partida }: KiloRecord) => `${Partida?.Numero ?? ''}`,
  articulo: ({ Articulo }: KiloRecord) => Articulo?.Nombre ?? '',
}

/** The ERP cannot change a record: a stop removes the open one and creates a closed one. */
export interface Stop {
  open: KiloRecord
  closed: NuevoArticuloUtilizado
  /** The day under which the open one was listed, and the records listed beside it. */
  listedOn: string
  otherIds: number[]
  /** By an earlier try. Undefined: there was none. */
  isRemoved?: boolean
}

/** What a list shows of a stop. A record that was created again has a new `Id`, and may have twins. */
export function tracesOf({ open, closed, otherIds }: Stop, records: KiloRecord[]) {
  const own = records.filter(
    ({ Id, Articulo, Partida, FechaInicioProduccion }) =>
      !otherIds.includes(Id) &&
      Articulo?.Id === open.Articulo?.Id &&
      Partida?.Id === open.Partida?.Id &&
      minuteOf(FechaInicioProduccion) === closed.FechaInicioProduccion,
  )
  return {
    open: own.find(isOpen),
    /** With whatever end: it may be a twin, or the same record stopped on another device. */
    alike: own.find(record => !isOpen(record)),
    isClosed: own.some(
      ({ FechaFinProduccion }) => minuteOf(FechaFinProduccion) === minuteOf(closed.FechaFinProduccion),
    ),
  }
}
