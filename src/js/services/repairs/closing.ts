import type { Respuesta } from '@tillora/common/respuesta'
import type { Once } from '@/js/services/once'
import { get, post } from './resource'

export const callGenerateRealHoursConsumptions = (idParteProduccion: number, conDesplazamiento: boolean) =>
  post('/GenerateRealHoursConsumptions', { idParteProduccion, conDesplazamiento })

export const callFinishPart = (idParteProduccion: number, valorado: boolean) =>
  post<Once<Respuesta & { RequiereFirmaCliente?: boolean }>>('/FinishPart', { idParteProduccion, valorado })

/** `Mensaje` is the PDF in base64. A delivery note also has its id in `Codigo`, and the customer's addresses. */
export type RepairReport = Respuesta & { CorreosElectronicos?: string[] | null }

export const callGetRepairsReport = (idParteProduccion: number) =>
  get<RepairReport>('/GetRepairsReport', { idParteProduccion })

export const callGetRepairsDeliveryNoteReport = (idParteProduccion: number, obtenerCorreos: boolean) =>
  get<RepairReport>('/GetRepairsDeliveryNoteReport', { idParteProduccion, obtenerCorreos })

export const callSignPart = (idParteProduccion: number, firma: string) =>
  post('/SignPart', { idParteProduccion, firma })

export const callSignDeliveryNote = (idAlbaran: number, firma: string) =>
  post('/SignDeliveryNote', { idAlbaran, firma })

export const callSendDeliveryNoteEmail = (
  idParteProduccion: number,
  idAlbaran: number,
  correos: string[],
  modificados: boolean,
) => post<Once<Respuesta>>('/SendDeliveryNoteEmail', { idParteProduccion, idAlbaran, correos, modificados })
