import type { Fecha, Respuesta } from '@tillora/common/respuesta'
import type { Imagen } from '@tillora/common/sales/firma'
import type {
  MovimientoArticRetornables,
  PedidoArticuloRetornableLinea,
} from '@tillora/common/sales/retornables'
import { asDeletion } from '@/js/services/api'
import type { Once } from '@/js/services/once'
import { del, get, post } from './resource'

/** `Tag` is the stored movement, or only its id. */
export type SavedMovimiento = Respuesta<never, MovimientoArticRetornables | number>

export const callGetBalanceAndLimitReturnableMovement = (movement: MovimientoArticRetornables) =>
  post<Respuesta<never, MovimientoArticRetornables>>('/GetBalanceAndLimitReturnableMovement', {}, movement)

export const callSaveReturnableItemMovement = (movement: MovimientoArticRetornables) =>
  post<Once<SavedMovimiento>>('/SaveReturnableItemMovement', {}, movement)

export const callCreateReturnableItemMovementFromOrder = (
  lines: PedidoArticuloRetornableLinea[],
  selectedArrivalDate: Fecha | null,
  selectedDepartureDate: Fecha | null,
) =>
  post<Once<SavedMovimiento>>(
    '/CreateReturnableItemMovementFromOrder',
    { selectedArrivalDate, selectedDepartureDate },
    lines,
  )

export const callDeleteReturnableMovement = (idMovement: number) =>
  asDeletion(del('/DeleteReturnableMovement', { idMovement }))

export const callPrintReturnableItemMovement = (idImprimir: number) =>
  post<unknown>('/PrintReturnableItemMovement', { idImprimir }, null)

export const callGetMovementSign = (idMovement: number) =>
  get<Respuesta<never, Imagen[]>>('/GetMovementSign', { idMovement })

export const callSaveMovementSign = (signatures: Imagen[], idMovimiento: number) =>
  post<Respuesta>('/SaveMovementSign', { idMovimiento }, signatures)
