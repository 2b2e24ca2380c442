import type { DatosParteReparacion, PuestoTrabajo } from '@tillora/common/reparaciones'
import type { Respuesta } from '@tillora/common/respuesta'
import type { Trabajador } from '@tillora/common/sujetos'
import { asList } from '@/js/services/api'
import type { Once } from '@/js/services/once'
import { get, post } from './resource'

const workersOf = (path: string) => (idParteProduccion: number) =>
  asList(get<Trabajador[]>(path, { idParteProduccion }))

export const callFetchActiveWorkers = workersOf('/FetchActiveWorkers')
export const callFetchInactiveWorkers = workersOf('/FetchInactiveWorkers')
export const callFetchExpectedWorkers = workersOf('/FetchExpectedWorkers')

export const callFetchWorkPositions = (idGrupoEmpresarial: number) =>
  asList(get<PuestoTrabajo[]>('/FetchWorkPositions', { idGrupoEmpresarial }))

export const callStartRoute = (datos: DatosParteReparacion) => post('/StartRoute', datos)
export const callRegisterRouteChange = (datos: DatosParteReparacion) =>
  post<Once<Respuesta>>('/RegisterRouteChange', datos)
export const callStartPart = (datos: DatosParteReparacion) => post('/StartPart', datos)
export const callRegisterPauseAction = (datos: DatosParteReparacion) => post('/RegisterPauseAction', datos)
export const callRegisterResumeAction = (datos: DatosParteReparacion) => post('/RegisterResumeAction', datos)

export const callRegisterTickAction = (idTrabajador: number, idPuestoTrabajo: number) =>
  post<Once<Respuesta>>('/RegisterTickAction', { idTrabajador, idPuestoTrabajo })

/** Any true-like `Valor` means that the day can be finished. */
export const callCheckWorkerDayCompletion = (idTrabajador: number) =>
  get<{ Valor?: unknown } | null>('/CheckWorkerDayCompletion', { idTrabajador })

export const callFinishLatestTickAction = (idTrabajador: number) =>
  post('/FinishLatestTickAction', { idTrabajador })
