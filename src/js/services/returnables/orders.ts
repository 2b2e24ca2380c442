import type { Respuesta } from '@tillora/common/respuesta'
import type { PedidoArticuloRetornable } from '@tillora/common/sales/retornables'
import { post } from './resource'

export const callGetBalanceAndLimitReturnableOrder = (order: PedidoArticuloRetornable) =>
  post<Respuesta<never, PedidoArticuloRetornable>>('/GetBalanceAndLimitReturnableOrder', {}, order)

export const callSaveReturnableItemOrder = (order: PedidoArticuloRetornable) =>
  post<Respuesta>('/SaveReturnableItemOrder', {}, order)

/** `idsLineas` are joined by commas. */
export const callChangeOrderStatus = (idsLineas: string, estado: number) =>
  post<Respuesta>('/ChangeOrderStatus', { idsLineas, estado }, null)

export const callPrintReturnableItemOrder = (idImprimir: number) =>
  post<unknown>('/PrintReturnableItemOrder', { idImprimir }, null)
