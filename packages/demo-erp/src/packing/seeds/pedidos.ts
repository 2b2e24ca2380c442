/*
 * Creates the customers' orders, their lines and the first production plan. `crearPedidos` makes
 * each order once and hands that record to all its lines, then derives one plan entry from each
 * line. The plan is read out of the line's id, so a line's id decides the point where it is made
 * and its place in the queue. The large data set uses the same `pedido` and `lineaPedido`
 * builders, but plans its lines separately.
 */
import type { TipoEnvasadoElementoProduccion } from '@tillora/common/traceability/envasado'
import { enDias } from '../fechas'
import type { Cliente, LineaPedido, Pedido, Planificacion } from '../tipos'
import { CLIENTES } from './clientes'
import { ENVASADOS } from './confecciones'

/**
 * Orders with an even number leave today and those with an odd one tomorrow: 2184 has Id 184 and
 * offset 0, 2179 has offset 1. The shipping address is the customer's first default one, or null
 * if there is none.
 */
export const pedido = (Numero: number, Cliente: Cliente, Referencia: string): Pedido => ({
  Id: Numero - 2000,
  Serie: 'A',
  Numero,
  Cliente,
  Referencia,
  FechaSalida: enDias(Numero % 2, '19:30'),
  DireccionEnvio: Cliente.Sujeto.Direcciones.find(({ UsoDefecto }) => UsoDefecto) ?? null,
  Fecha: enDias(0, '00:00'),
  FechaEntrega: enDias(2, '06:00'),
  EstadoPedido: 1,
  idCentro: 1,
  idAlmacen: 1,
})

export const lineaPedido = (
  Id: number,
  PedidoVenta: Pedido,
  Orden: number,
  envasado: TipoEnvasadoElementoProduccion,
  pales: number,
  resto?: Partial<LineaPedido>,
): LineaPedido => ({
  Id,
  Orden,
  PedidoVenta,
  envasado,
  pales,
  idOrdenProduccion: 7000 + Id,
  FechaEntrega: PedidoVenta.FechaEntrega,
  lote: `L-${`${Id}`.padStart(4, '0')}`,
  observaciones: {
    pedido: 'Avisar al cliente cuando salga el camión.',
    linea: 'Cantoneras y cuatro flejes. Etiqueta en las dos caras cortas.',
    porte: 'Frigorífico a 6 °C.',
  },
  datosAuxiliares: [
    { Orden: 2, Nombre: 'Tratamiento', Valor: 'Cera vegetal' },
    { Orden: 1, Nombre: 'Origen', Valor: 'Ribera del Júcar' },
    { Orden: 3, Nombre: 'Etiqueta de caja', Valor: envasado.Marca?.Nombre ?? 'Sin marca' },
  ],
  ...resto,
})

export function crearPedidos() {
  const llano = pedido(2184, CLIENTES.llano, '77841')
  const grunhof = pedido(2190, CLIENTES.grunhof, 'GH-55012')
  const midi = pedido(2179, CLIENTES.midi, 'CDE-3318')
  const duart = pedido(2196, CLIENTES.duart, 'OC-9024')
  const tiendas = pedido(2201, CLIENTES.duart, 'OC-9031')

  // A line's id is that of the point where it is planned followed by its place there.
  const lineasPedido = [
    lineaPedido(111, llano, 1, ENVASADOS.laneLate, 10),
    lineaPedido(112, midi, 1, ENVASADOS.navelina, 8),
    lineaPedido(113, duart, 1, ENVASADOS.laneLateSegunda, 1, { idOrdenProduccion: 0, datosAuxiliares: [] }),
    lineaPedido(121, grunhof, 1, ENVASADOS.clemenvilla, 6),
    lineaPedido(122, duart, 2, ENVASADOS.clemenvilla, 3),
    lineaPedido(141, grunhof, 2, ENVASADOS.laneLate, 5),
    lineaPedido(142, midi, 2, ENVASADOS.limon, 4),
    lineaPedido(143, llano, 2, ENVASADOS.navelina, 3),
    lineaPedido(161, duart, 3, ENVASADOS.zumo, 4),
    ...[21, 22, 23, 24, 25].map((idPunto, n) =>
      lineaPedido(idPunto * 10 + 1, tiendas, n + 1, ENVASADOS.expositor, 4),
    ),
    lineaPedido(232, midi, 3, ENVASADOS.malla, 2),
    lineaPedido(261, tiendas, 6, ENVASADOS.pomelo, 3),
    lineaPedido(311, midi, 4, ENVASADOS.malla, 6),
    lineaPedido(312, grunhof, 3, ENVASADOS.navelina, 4),
    lineaPedido(511, llano, 3, ENVASADOS.laneLate, 4),
    lineaPedido(512, duart, 4, ENVASADOS.laneLateSegunda, 2),
    lineaPedido(521, grunhof, 4, ENVASADOS.limon, 3),
    lineaPedido(611, llano, 4, ENVASADOS.madera, 3),
    lineaPedido(621, grunhof, 5, ENVASADOS.clemenvilla, 2),
  ]
  const planificaciones = lineasPedido.map(({ Id, pales }): Planificacion => ({
    Id: 1000 + Id,
    idPunto: Math.floor(Id / 10),
    idLineaPedido: Id,
    Orden: Id % 10,
    // The customer of line 143 asked for one more pallet after it was planned.
    CantidadPalet: Id === 143 ? pales - 1 : pales,
  }))
  // The orders are listed by ascending number, from 2179 to 2201.
  return { pedidos: [midi, llano, grunhof, duart, tiendas], lineasPedido, planificaciones }
}
