/*
 * Gathers what differs between expeditions with and without a sales order into two records of one
 * shape, so that shared pages take their texts, paths and ERP calls from a record instead of
 * branching. A line picks its record by whether it has a LineaPedidoVenta, and a whole order goes
 * by its first line.
 */
import type { LineaExpedicion, OrdenCarga } from '@tillora/common/sales/expedicion'
import { t } from '@/js/i18n'
import { callSaveExpedition, callSaveExpeditionNoSales } from '@/js/services/expeditions/loadingOrders'
import {
  callBorrarReservaXOrdenCarga,
  callBorrarReservaXOrdenCargaSinPedido,
  callReservarPaleXOrdenCarga,
  callReservarPaleXOrdenCargaSinPedido,
} from '@/js/services/expeditions/reservations'
import { FIXED_TEXTS } from './fixedTexts'

const ROOT = '/commercialisation/expedition'
export const LIST_PATH = `${ROOT}/frmExpedition`
export const ALBARANES_PATH = `${ROOT}/frmExpeditionSalesReceipt`
export const CMR_PATH = `${ROOT}/frmExpeditionSalesReceiptData`

export type Text = (key: string, values?: Record<string, unknown>) => string

export const translated: Text = (key, values = {}) => t(key, values)
/**
 * A placeholder such as {pallet} is filled from `values`, and one without a value comes out as
 * "undefined". A key without a fixed text falls through to `t`.
 */
const fixed: Text = (key, values = {}) =>
  FIXED_TEXTS[key]?.replace(/\{(\w+)\}/g, (_, name: string) => `${values[name]}`) ?? t(key, values)

/** What sets the pages of expeditions with and without sales order apart. */
export const CON_PEDIDO = {
  conPedido: true,
  text: translated,
  paths: {
    lines: `${ROOT}/frmExpeditionEditLines`,
    header: `${ROOT}/frmExpeditionDocumentCompleteData`,
    document: `${ROOT}/frmExpeditionDocument/`,
    loading: `${ROOT}/frmExpeditionDocumentAddPale`,
  },
  callSave: callSaveExpedition,
  callReserve: callReservarPaleXOrdenCarga,
  callUnreserve: callBorrarReservaXOrdenCarga,
}

/**
 * The flag widens to boolean here, which lets SIN_PEDIDO set it to false while the compiler still
 * demands every other member.
 */
export type ExpeditionKind = typeof CON_PEDIDO

export const SIN_PEDIDO: ExpeditionKind = {
  conPedido: false,
  text: fixed,
  paths: {
    lines: `${ROOT}/noSalesOrder/frmExpeditionNewNoSalesOrder`,
    header: `${ROOT}/noSalesOrder/frmExpeditionDocumentNoSalesCompleteData`,
    document: `${ROOT}/noSalesOrder/frmExpeditionDocumentNoSales`,
    loading: `${ROOT}/noSalesOrder/frmExpeditionDocumentAddPaleNoSales`,
  },
  callSave: callSaveExpeditionNoSales,
  callReserve: callReservarPaleXOrdenCargaSinPedido,
  callUnreserve: callBorrarReservaXOrdenCargaSinPedido,
}

export const kindOfLinea = ({ LineaPedidoVenta }: LineaExpedicion) =>
  LineaPedidoVenta ? CON_PEDIDO : SIN_PEDIDO

/**
 * An order without lines counts as one with sales order.
 */
export const kindOfOrden = ({ Lineas }: OrdenCarga) => (Lineas?.[0] ? kindOfLinea(Lineas[0]) : CON_PEDIDO)
