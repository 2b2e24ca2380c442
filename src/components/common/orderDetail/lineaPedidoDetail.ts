/*
 * Turns an order line into labelled texts for a detail view. `factsOf` makes an entry for each
 * field it knows, or null where the line has no value, and `lineaPedidoDetail` keeps the entries
 * that were asked for. The result follows the order of the keys in `factsOf`, not that of the
 * request. Those keys also make up `DetailItem`, so a field added there can be asked for at once.
 */
import type { Observaciones, PedidoPlanificadoParaPaletizado } from '@tillora/common/traceability/pedido'
import soporteFechaYHora from '@/js/common/BKConversionSupport'
import { t } from '@/js/i18n'
import { noteText } from '@/js/utils/noteText'

export type DetailedPedido = Partial<PedidoPlanificadoParaPaletizado>

/**
 * Only null and undefined count as no value: an empty text or a 0 still gives an entry. `text` is
 * therefore never called without a field.
 */
function fact<Field>(label: string, field: Field, text: (field: NonNullable<Field>) => string = String) {
  return field == null ? null : { label, value: text(field) }
}

/**
 * Lets a null through, so that it can be put around a `fact` without a check.
 */
const wide = (narrow: ReturnType<typeof fact>) => narrow && { ...narrow, wide: true }

/**
 * Observations are either a plain text or a record that holds it in `Texto`.
 */
const observaciones = (label: string, field?: Observaciones | null) =>
  wide(fact(label, field, field => noteText(typeof field === 'string' ? field : field.Texto)))

/**
 * Called without its object, so the function must not depend on `this`.
 */
const fecha = soporteFechaYHora.ObtenerDiaMesAno

/** In the order in which they are laid out. */
const factsOf = (pedido: DetailedPedido) => ({
  Marca: fact(t('common.brand'), pedido.Marca, marca => marca.Nombre),
  UbicacionPalesProducidos: fact(
    t('common.location'),
    pedido.PuntoPaletizado?.UbicacionPalesProducidos,
    ubicacion => ubicacion.Nombre,
  ),
  FechaSalida: fact(t('common.departureDateShort'), pedido.FechaSalida, fecha),
  FechaEntrega: fact(t('common.deliveryDateShort'), pedido.FechaEntrega, fecha),
  AliasCliente: fact(t('common.alias'), pedido.AliasCliente),
  ReferenciaPedidoVenta: fact(t('common.reference'), pedido.ReferenciaPedidoVenta),
  Lote: fact(t('common.lot'), pedido.Lote, lote => lote.Codigo),
  OrdenProduccion: fact(
    t('common.productionOrderShort'),
    pedido.OrdenProduccion,
    ({ Serie, Numero }) => `${Serie ?? ''}/${Numero ?? ''}`,
  ),
  DireccionDeEnvio: wide(fact(t('common.shippingAddress'), pedido.DireccionDeEnvio)),
  ObservacionesPedidoVenta: observaciones(
    t('production.salesOrderLineDetail.labels.headerObservations'),
    pedido.ObservacionesPedidoVenta,
  ),
  ObservacionesLineaPedidoVenta: observaciones(
    t('production.salesOrderLineDetail.labels.lineObservations'),
    pedido.ObservacionesLineaPedidoVenta,
  ),
  ObservacionesPorte: observaciones(
    t('production.salesOrderLineDetail.labels.shippingData'),
    pedido.ObservacionesPorte,
  ),
})

export type DetailItem = keyof ReturnType<typeof factsOf>

/** Of the items asked for, those for which the order line has a value. */
export const lineaPedidoDetail = (pedido: DetailedPedido, items: DetailItem[]) =>
  Object.entries(factsOf(pedido)).flatMap(([key, fact]) =>
    fact && items.includes(key as DetailItem) ? fact : [],
  )
