import type { ConId } from '@tillora/common/entidad'
import type { Respuesta } from '@tillora/common/respuesta'
import type { LineaProduccion } from '@tillora/common/traceability/linea'
import type { IntervaloNumeroTrabajadores } from '@tillora/common/traceability/planificacion'
import dayjs from 'dayjs'
import type { Subject } from '@/composables/useErpCall'
import soporteFechaYHora from '@/js/common/BKConversionSupport'
import { t } from '@/js/i18n'
import * as calls from '@/js/services/traceability/gestionPedidos/trabajadores'
import { isDateNull } from '@/js/utils/date'

const LATEST_INTERVALS = 4

const { ObtenerFechaYHoraActual: now, EsFechaNula, obtenerDDMMAA } = soporteFechaYHora

/** All that differs between the worker count of a line and that of an order line. */
export interface WorkerCount {
  /** No count has to wait for another one's slow reply. */
  subject: Subject
  /** The number, or the workers themselves where they are clocked in. */
  count: () => Promise<Respuesta<number | ConId[]>>
  intervals: () => Promise<Respuesta<IntervaloNumeroTrabajadores[]>>
  save: (count: number, momento: string) => Promise<Respuesta>
  remove?: (interval: IntervaloNumeroTrabajadores) => Promise<Respuesta>
  /** What the start of a new count is proposed as, if not now. */
  startsAt?: Date
  savingText: () => string
  refusalText: (reason: string) => string
}

export const lineaWorkers = ({ Id, UsoNumTrabajadoresManual }: LineaProduccion): WorkerCount => ({
  subject: `linea:${Id}/trabajadores`,
  count: () =>
    UsoNumTrabajadoresManual
      ? calls.callObtenerNumeroDeTrabajadoresQueIntervienenEnLineaProduccion(Id, now())
      : calls.callObtenerDatosDeTrabajadoresQueIntervienenEnLineaProduccion(Id, now()),
  intervals: () => calls.callObtenerUltimosIntervalosLineaProduccionNumeroTrabajadores(Id, LATEST_INTERVALS),
  save: (count, momento) => calls.callGuardarNumeroTrabajadoresLinea(Id, count, momento),
  savingText: () => t('production.planningStatus.workers.saving'),
  refusalText: reason => t('production.planningStatus.workers.notSaved') + reason,
})

export const pedidoWorkers = (
  ...ids: [idLinea: number, idLineaPedido: number, idParte: number]
): WorkerCount => ({
  subject: `linea:${ids[0]}/trabajadores-${ids[1]}`,
  count: () => calls.callObtenerNumeroDeTrabajadoresLineaPedidoVentaProduccion(...ids, now()),
  intervals: () => calls.callObtenerIntervalosNumeroTrabajadoresLineaPedidoVentaProduccion(...ids),
  save: (count, momento) =>
    calls.callGuardarNumeroTrabajadoresLineaPedidoVentaProduccion(...ids, count, momento),
  remove: ({ HoraInicio }) => calls.callEliminarIntervaloFuerzaTrabajo(...ids, HoraInicio),
  savingText: () => t('ActualizandoNumeroDeTrabajadores'),
  refusalText: reason => t('ErrorAlCambiarElNumeroTrabajadores') + reason,
})

export const countOf = (counted: number | ConId[] | null) =>
  Array.isArray(counted) ? counted.length : Number(counted)

/** The first whole minute of a completed order: its own start would be shown, and sent, without its seconds. */
export const startWithin = (FechaInicio?: string | null) =>
  isDateNull(FechaInicio) ? undefined : dayjs(FechaInicio).add(59, 'second').startOf('minute').toDate()

export function isToCome(day: Date, time: string) {
  const [hour = 0, minute = 0] = time.split(':').map(Number)
  return dayjs(day).hour(hour).minute(minute).isAfter(dayjs(), 'minute')
}

/** The ERP is used to the final blank. */
export const momentoOf = (day: Date, time: string) => `${obtenerDDMMAA(day)} ${time} `

export const isActive = ({ HoraInicio, HoraFin }: IntervaloNumeroTrabajadores, at = dayjs()) =>
  dayjs(HoraInicio).diff(at) <= 0 && (EsFechaNula(HoraFin) || at.isBefore(HoraFin))
