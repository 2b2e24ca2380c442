/*
 * Tells orders from movements and hides the difference from the list and the editor. The two kinds
 * keep their account under different keys, so `isReturnableOrder` decides by the key, `cuentaOf`
 * picks the account, and the labels, account type and subject build on that. The filter type and
 * the page paths that both pages share are here too.
 */
import type {
  CuentaInventarioRetornable,
  LineaRetornable,
  PedidoArticuloRetornable,
  PedidoArticuloRetornableLinea,
  Retornable,
  TitularCuenta,
} from '@tillora/common/sales/retornables'
import type { Subject } from '@/composables/useErpCall'
import { TipoEstadoPedidoArticuloRetornableLinea as Estado } from '@tillora/common/enumsRetornables'
import { formatDate, isSameDay } from '@/js/utils/date'

export const RETURNABLE_PATHS = {
  list: '/commercialisation/returnableManagement/frmReturnableManagement',
  editor: '/commercialisation/returnableManagement/frmNewReturnablesMovements',
}

/** The list's filters, which travel to the editor and back. */
export interface Recharge {
  date: Date
  accountType: number | null
  accountCode: CuentaInventarioRetornable | null
}

export const allOf = (date: Date): Recharge => ({ date, accountType: null, accountCode: null })

/** The day of a record that the list does not show. */
export const otherDay = (day: Date | string | undefined, list?: Pick<Recharge, 'date'>) =>
  !!day && !!list && !isSameDay(day, list.date) ? formatDate(day, 'DD/MM') : ''

/**
 * Only the presence of the key counts, even if its value is null. A movement must therefore never
 * be given this key, or it would be handled as an order.
 */
export const isReturnableOrder = (record: Retornable): record is PedidoArticuloRetornable =>
  'CuentaInventarioRetornable' in record

export const isReturnableOrderLine = (linea: LineaRetornable): linea is PedidoArticuloRetornableLinea =>
  'PedidoArticuloRetornable' in linea

export const cuentaOf = (record: Retornable) =>
  (isReturnableOrder(record) ? record.CuentaInventarioRetornable : record.CuentaInvenRetornable) ?? null

/** A new movement is told by its account. */
export function subjectOf(record: Retornable): Subject {
  if (isReturnableOrder(record)) return `pedidoRetornable:${record.Id}`
  // Id 12 gives "movimientoRetornable:12"; with Id 0 or none, an account with Id 5 gives
  // "cuentaRetornable:5".
  return record.Id ? `movimientoRetornable:${record.Id}` : `cuentaRetornable:${cuentaOf(record)?.Id}`
}

/**
 * Gives the family account itself, or null, not a boolean.
 */
export const hasFamilyAccount = (record: Retornable) => cuentaOf(record)?.CuentaFamiliar ?? null

export const getOrderAccountType = (record: Retornable) => cuentaOf(record)?.TipoCuenta ?? null

const labelOf = (holder?: TitularCuenta | null) =>
  holder ? `${holder.Codigo} - ${holder.Sujeto?.NombreCompleto ?? ''}` : null

export const getAccountLabel = (record: Retornable) => labelOf(cuentaOf(record)?.Cuenta)

export const getFamilyAccountLabel = (record: Retornable) => labelOf(hasFamilyAccount(record))

/** An order is in the state of its lines; any mix counts as partly served. */
export function getOrderState({ Lineas }: PedidoArticuloRetornable) {
  // The set drops repeated states, so a second element exists only when the lines differ. No lines
  // give `Pendiente`, two lines of `TotalmenteServida` give that state, and one of each gives
  // `ParcialmenteServida`.
  const [estado = Estado.Pendiente, other] = new Set(Lineas?.map(({ EstadoLinea }) => EstadoLinea))
  return other === undefined ? estado : Estado.ParcialmenteServida
}
