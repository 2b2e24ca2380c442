import { findRecord } from '@tillora/common/entidad'
import { alikeIn, without } from '@tillora/common/objects'
import type { CabeceraPedidoVenta, LineaPedidoVenta, PedidoVenta } from '@tillora/common/sales/pedidoVenta'
import { t } from '@/js/i18n'
import { deepToRaw } from '@/js/utils/deepToRaw'
import { formatNumber } from '@/js/utils/number'
import { asNewLineas, kindOf, productNamesOf } from '../lines/lineas'

export const subjectOf = (idPedido: number) => `pedidoVenta:${idPedido || 'new'}` as const

export const titleOf = (pedido: PedidoVenta | null) => `${pedido?.Serie ?? ''} / ${pedido?.Numero ?? ''}`

const isUnsaved = ({ Id, LineaEditada }: LineaPedidoVenta) => !Id || LineaEditada

export const newPedido = (cabecera: CabeceraPedidoVenta): PedidoVenta => ({
  ...cabecera,
  Observaciones: null,
  Serie: '',
  Numero: '',
  Id: 0,
  lineasPedidoVenta: [],
  NombreTransportista: '',
})

export const copyOf = (pedido: PedidoVenta): PedidoVenta => ({
  ...deepToRaw(pedido),
  Id: 0,
  lineasPedidoVenta: asNewLineas(pedido.lineasPedidoVenta, 0),
})

/** The ERP's order, with everything that has been entered on the device and not saved yet. */
export function withLocalWork(
  fromErp: PedidoVenta,
  local: PedidoVenta,
  changes: Partial<PedidoVenta>,
): PedidoVenta {
  const saved = fromErp.lineasPedidoVenta.map(linea => {
    const here = findRecord(local.lineasPedidoVenta, linea)
    return here?.LineaEditada ? here : { ...linea, LineaReserva: here?.LineaReserva }
  })
  const unsaved = asNewLineas(
    local.lineasPedidoVenta.filter(({ Id }) => !Id),
    saved.length,
  )
  return deepToRaw({ ...fromErp, ...changes, lineasPedidoVenta: [...saved, ...unsaved] })
}

/** The same for a value that has been chosen anew. */
const contentOf = (value: unknown) => {
  const { Id, Texto = Id } = Object(value)
  return JSON.stringify(Texto ?? value ?? '')
}

const lineContentOf = (linea: LineaPedidoVenta) =>
  JSON.stringify({ ...linea, IdTemporal: undefined, LineaReserva: undefined })

/** What stays of the order in hand, and what of its changes, once the ERP has it as it was `sent`. */
export function restOf(
  pedido: PedidoVenta,
  changes: Partial<PedidoVenta>,
  sent: PedidoVenta,
  isEnteredAgain: boolean,
) {
  const { lineasPedidoVenta, ...cabecera } = pedido
  const changed = Object.entries(pedido.Id ? changes : cabecera).filter(
    ([field, value]) => contentOf(value) !== contentOf(sent[field as keyof PedidoVenta]),
  )
  const since: Partial<PedidoVenta> = Object.fromEntries(changed)
  if (isEnteredAgain && !pedido.Id) {
    delete since.FechaSalida // It starts at the time of the entry.
    if (Object.keys(since).length) return { pedido, changes: since } // This is another order.
  }

  const unsaved = without(lineasPedidoVenta, sent.lineasPedidoVenta, alikeIn(lineContentOf))
  const lineas = lineasPedidoVenta.flatMap(linea => {
    if (unsaved.includes(linea)) return linea
    return linea.Id ? { ...linea, LineaEditada: false } : []
  })
  return { pedido: { ...pedido, lineasPedidoVenta: lineas }, changes: since }
}

/** For the question about an order without an answer. */
export const summaryOf = (pedido: PedidoVenta) =>
  [
    pedido.Id ? titleOf(pedido) : t('commercialization.common.newSalesOrder'),
    pedido.Cliente.Nombre,
    pedido.Referencia,
    pedido.lineasPedidoVenta
      .filter(isUnsaved)
      .map(linea =>
        kindOf(linea) === 'text'
          ? t('common.text')
          : `${formatNumber(linea.CantidadPales)} × ${productNamesOf(linea).join(' + ')}`,
      )
      .join(', '),
  ]
    .filter(Boolean)
    .join(' · ')

const withoutReservas = (pedido: PedidoVenta) =>
  JSON.stringify(pedido, (key, value) =>
    key === 'LineaReserva' || key === 'LineasReserva' ? undefined : value,
  )

/** Until the snapshot is taken, the marks that changes leave tell. */
export const hasUnsavedChanges = (
  pedido: PedidoVenta,
  snapshot: PedidoVenta | null,
  changes: Partial<PedidoVenta>,
) =>
  Object.keys(changes).length > 0 ||
  pedido.lineasPedidoVenta.some(isUnsaved) ||
  (!!snapshot && withoutReservas(snapshot) !== withoutReservas(pedido))
