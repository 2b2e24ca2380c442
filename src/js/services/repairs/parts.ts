import type {
  DatosParteReparacion,
  Maquina,
  ParteDeMaquina,
  WorkPartDetails,
  WorkPartItem,
} from '@tillora/common/reparaciones'
import type { Respuesta } from '@tillora/common/respuesta'
import { asList } from '@/js/services/api'
import type { Once } from '@/js/services/once'
import { formatDate } from '@/js/utils/date'
import { get, post } from './resource'

export const callFetchWorkParts = (
  idTrabajador: number,
  fechaInicio: string,
  fechaFin: string,
  finalizados: boolean,
  latitud: number,
  longitud: number,
) =>
  get<WorkPartItem[] | Respuesta | null>('/FetchWorkParts', {
    idTrabajador,
    fechaInicio,
    fechaFin,
    finalizados,
    latitud,
    longitud,
  })

export const callFetchWorkPartDetail = (idTrabajador: number, idParteProduccion: number) =>
  get<({ Table1?: WorkPartDetails[] } & Partial<Respuesta>) | null>('/FetchWorkPartDetail', {
    idTrabajador,
    idParteProduccion,
  })

export const callCreateOrderAndPartForClient = (datos: DatosParteReparacion) =>
  post<Once<Respuesta>>('/CreateOrderAndPartForClient', datos)

export const callModifyPartObservations = (idParteProduccion: number, observaciones: string) =>
  post('/ModifyPartObservations', { idParteProduccion, observaciones })

export const callModifyOrderObservations = (idParteProduccion: number, observaciones: string) =>
  post('/ModifyOrderObservations', { idParteProduccion, observaciones })

export const callSetPartStartDate = (idParteProduccion: number, start: Date) =>
  post('/SetPartStartDate', { idParteProduccion, fechaInicio: formatDate(start, 'YYYY-MM-DDTHH:mm:00') })

export const callFetchMachinesList = () => get<Maquina[] | Respuesta | null>('/FetchMachinesList')

export const callFetchMachineHistory = (idArticulo: number, numeroSerie: string) =>
  asList(get<ParteDeMaquina[]>('/FetchMachineHistory', { idArticulo, numeroSerie }))

export const callModifyPartMachine = (
  idParteProduccion: number,
  idAlmacen: number,
  idArticulo: number,
  numeroSerie: string,
) => post('/ModifyPartMachine', { idParteProduccion, idAlmacen, idArticulo, numeroSerie })
