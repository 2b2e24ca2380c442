import type { WorkPart } from '@tillora/common/reparaciones'
import { useParamRef } from '@tillora/params'
import { isDateNull } from '@/js/utils/date'

const PARAMETERS = {
  createdStreet: 'EstadoDefectoPartesReparacionCalle',
  createdWorkshop: 'EstadoDefectoPartesReparacion',
  routeStarted: 'EstadoParteReapracionInicioDesplazamiento',
  started: 'EstadoParteReparacionEnCliente',
  valued: 'EstadoValoracionDefectoParteReparacion',
  finished: 'EstadoFinalizacionDefectoParteReparacion',
} as const

/** A parameter without a value matches no part. */
export const hasState = (
  { Codigo_ParteProduccionEstado: code }: WorkPart,
  ...states: (keyof typeof PARAMETERS)[]
) => !!code && states.some(state => useParamRef(PARAMETERS[state]).value === code)

/** The list and the label in the details go by this date, the details' actions by the state. */
export const hasEnded = ({ FechaFinalizacionOrden: date }: WorkPart) =>
  date === undefined || !isDateNull(date)
