/*
 * Turns a planned order line into labelled texts for display. `detalleLineaPedido` has `datosDe`
 * build every item, each through `dato`, which gives null for a missing value, then keeps the
 * non-null ones whose key was asked for. The result follows the order of `datosDe`, not that of
 * the keys passed in.
 */
import type { Observaciones, PedidoPlanificadoParaPaletizado } from '@tillora/common/traceability/pedido'
import soporteFechaYHora from '@/js/common/BKConversionSupport'
import { t } from '@/js/i18n'

export type PedidoConDetalle = Partial<PedidoPlanificadoParaPaletizado>

/**
 * Drops null and undefined alone: a 0 becomes '0' and an empty string still gives an item. `texto`
 * therefore never has to deal with a missing value.
 */
function dato<Campo>(etiqueta: string, campo: Campo, texto: (campo: NonNullable<Campo>) => string = String) {
  return campo == null ? null : { etiqueta, valor: texto(campo) }
}

/**
 * Lets null through, so a wide item without a value is still left out.
 */
const ancho = (corto: ReturnType<typeof dato>) => corto && { ...corto, ancho: true }

/**
 * Remarks come either as plain text or as an object that holds it in `Texto`.
 */
const observaciones = (etiqueta: string, campo?: Observaciones | null) =>
  ancho(dato(etiqueta, campo, campo => (typeof campo === 'string' ? campo : campo.Texto)))

/**
 * Handed over as a bare function, so it runs without its object as `this`.
 */
const fecha = soporteFechaYHora.ObtenerDiaMesAno

/** In the order in which they are laid out. */
const datosDe = (pedido: PedidoConDetalle) => ({
  Marca: dato(t('common.brand'), pedido.Marca, marca => marca.Nombre),
  UbicacionPalesProducidos: dato(
    t('common.location'),
    pedido.PuntoPaletizado?.UbicacionPalesProducidos,
    ubicacion => ubicacion.Nombre,
  ),
  FechaSalida: dato(t('common.departureDateShort'), pedido.FechaSalida, fecha),
  FechaEntrega: dato(t('common.deliveryDateShort'), pedido.FechaEntrega, fecha),
  AliasCliente: dato(t('common.alias'), pedido.AliasCliente),
  ReferenciaPedidoVenta: dato(t('common.reference'), pedido.ReferenciaPedidoVenta),
  Lote: dato(t('common.lot'), pedido.Lote, lote => lote.Codigo),
  OrdenProduccion: dato(
    t('common.productionOrderShort'),
    pedido.OrdenProduccion,
    ({ Serie, Numero }) => `${Serie ?? ''}/${Numero ?? ''}`,
  ),
  DireccionDeEnvio: ancho(dato(t('common.shippingAddress'), pedido.DireccionDeEnvio)),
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

/**
 * Derived from the keys of `datosDe`, so an entry added there can be asked for at once.
 */
export type ElementoDetalle = keyof ReturnType<typeof datosDe>

/** Of the items asked for, those for which the order line has a value. */
export const detalleLineaPedido = (pedido: PedidoConDetalle, elementos: ElementoDetalle[]) =>
  Object.entries(datosDe(pedido)).flatMap(([clave, dato]) =>
    dato && elementos.includes(clave as ElementoDetalle) ? dato : [],
  )
