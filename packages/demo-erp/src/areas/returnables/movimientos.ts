/*
 * Keeps returnable movements and the orders they serve in step. servirPedido turns newly served
 * quantities into a movement, guardarMovimiento stores it and raises the order lines, and
 * borrarMovimiento takes that back. The link between them is `serviciosRetornables`, which maps
 * the id of a movement line to the id of an order line. Balances are not stored: conSaldo works
 * them out from the movements on each call.
 */
import {
  TipoEstadoPedidoArticuloRetornableLinea as Estado,
  TipoMovimientoArticRetornables as Tipo,
} from '@tillora/common/enumsRetornables'
import type {
  CuentaInventarioRetornable,
  LineaRetornable,
  MovimientoArticRetornables,
  PedidoArticuloRetornableLinea,
} from '@tillora/common/sales/retornables'
import type { Datos } from '../../data'
import { porId, quitar, siguienteId, sumar } from '../../packing/buscar'
import { enDias, enHoraLocal } from '../../packing/fechas'
import { rechazar } from '../../route'

export const movimientoDe = ({ movimientosRetornables }: Datos, id: number) =>
  porId(movimientosRetornables, id) ?? rechazar('El movimiento no existe.')

/**
 * The array is new but the lines are the stored objects, so changing one found here changes its
 * order.
 */
export const lineasDePedidos = ({ pedidosRetornables }: Datos) =>
  pedidosRetornables.flatMap(({ Lineas }) => Lineas ?? [])

export const lineaDePedido = (datos: Datos, id: number) =>
  porId(lineasDePedidos(datos), id) ?? rechazar('La línea de pedido no existe.')

/** Deliveries raise the holder's balance, and what is taken back lowers it. */
export function conSaldo<Linea extends LineaRetornable>(
  datos: Datos,
  cuenta: CuentaInventarioRetornable | null,
  linea: Linea,
) {
  // An account and article without a balance row start from 0, with a limit of 0.
  const { inicial = 0, limite = 0 } =
    datos.saldosRetornables.find(
      ({ idCuenta, idArticulo }) => idCuenta === cuenta?.Id && idArticulo === linea.Articulo?.Id,
    ) ?? {}
  // Counts the movements of this account whatever their date. With a null account, it takes those
  // that have no account either.
  const movidas = datos.movimientosRetornables
    .flatMap(({ CuentaInvenRetornable, Lineas }) =>
      CuentaInvenRetornable?.Id === cuenta?.Id ? (Lineas ?? []) : [],
    )
    .filter(({ Articulo }) => Articulo?.Id === linea.Articulo?.Id)
  // Returns a copy and leaves the line passed in unchanged. With an initial 100, a delivery of 30
  // and 20 taken back, the balance is 110.
  return {
    ...linea,
    Limite: limite,
    Saldo:
      inicial +
      sumar(movidas, movida =>
        movida.TipoMovimientoArticRetornable === Tipo.Retira ? -movida.Cantidad : movida.Cantidad,
      ),
  }
}

const sirvio = (id: number) => (servido: NonNullable<PedidoArticuloRetornableLinea['Servido']>[number]) =>
  servido.LineaMovimientoArticuloRetornable?.MovimientoArticRetornables?.Id === id

/**
 * A negative amount undoes a service, and the total never drops below 0. For a line of 10, adding
 * 4 makes it partly served, adding 6 more completes it, and taking 10 away leaves it pending.
 */
function servirLinea(linea: PedidoArticuloRetornableLinea, cantidad: number) {
  linea.CantidadServida = Math.max(0, linea.CantidadServida + cantidad)
  linea.EstadoLinea =
    linea.CantidadServida >= linea.Cantidad
      ? Estado.TotalmenteServida
      : linea.CantidadServida
        ? Estado.ParcialmenteServida
        : Estado.Pendiente
}

/** The signatures go too, and what the movement served of an order is open again. */
export function borrarMovimiento(datos: Datos, movimiento: MovimientoArticRetornables) {
  quitar(datos.movimientosRetornables, movimiento)
  datos.firmasRetornables = datos.firmasRetornables.filter(
    ({ idMovimiento }) => idMovimiento !== movimiento.Id,
  )
  for (const movida of movimiento.Lineas ?? []) {
    // Lines that serve no order have no entry in the map and are skipped. The entry itself is not
    // removed, because guardarMovimiento needs it to link the line again when a movement is
    // replaced.
    const linea = porId(lineasDePedidos(datos), datos.serviciosRetornables[movida.Id] ?? 0)
    if (!linea) continue
    linea.Servido = linea.Servido?.filter(servido => !sirvio(movimiento.Id)(servido)) ?? []
    servirLinea(linea, -movida.Cantidad)
  }
}

/** A stored movement is replaced by one with a new id. */
export function guardarMovimiento(datos: Datos, enviado: MovimientoArticRetornables) {
  // Checked before the old movement is deleted, so an empty submission cannot erase it.
  if (!enviado.Lineas?.length) rechazar('El movimiento no tiene líneas.')
  // The old quantities are taken back before the new ones are added. Correcting a movement from 4
  // to 6 on a line with 4 served goes through 0 and ends at 6, not 10.
  if (enviado.Id) borrarMovimiento(datos, movimientoDe(datos, enviado.Id))

  const Id = ++datos.numeracionRetornables.movimiento
  // Line ids that were sent are kept, since the link to the order depends on them. Only lines
  // without one get a new id.
  const Lineas = enviado.Lineas.map(linea => ({ ...linea, Id: linea.Id || siguienteId(datos) }))
  const { FechaSalida, FechaLlegada } = enviado
  datos.movimientosRetornables.push({ ...enviado, Id, Lineas, Imagenes: [] })
  for (const { Id: idMovida, Cantidad, Concepto } of Lineas) {
    const linea = porId(lineasDePedidos(datos), datos.serviciosRetornables[idMovida] ?? 0)
    if (!linea) continue
    linea.Servido?.push({
      LineaMovimientoArticuloRetornable: {
        Concepto,
        MovimientoArticRetornables: { Id, FechaSalida, FechaLlegada },
      },
    })
    servirLinea(linea, Cantidad)
  }
  return Id
}

/** `CantidadServida` is the total served by now: the movement takes what is new in it. */
export function servirPedido(
  datos: Datos,
  enviadas: PedidoArticuloRetornableLinea[],
  salida?: string,
  llegada?: string,
) {
  // The order is the first that contains any of the lines sent. The remaining lines are looked up
  // in that order alone.
  const pedido =
    datos.pedidosRetornables.find(({ Lineas }) => enviadas.some(({ Id }) => porId(Lineas ?? [], Id))) ??
    rechazar('El pedido no existe.')
  const Lineas = enviadas.flatMap(
    ({ Id, CantidadServida, Articulo, Almacen, Concepto, TipoMovimientoArticRetornable }) => {
      const antes = porId(pedido.Lineas ?? [], Id)
      // With 4 already served and 10 sent, the movement takes 6. Lines whose total is unchanged or
      // lower are left out, and so are rejected ones.
      const Cantidad = CantidadServida - (antes?.CantidadServida ?? 0)
      if (Cantidad <= 0 || antes?.EstadoLinea === Estado.Rechazada) return []
      const idMovida = siguienteId(datos)
      // The link has to exist before guardarMovimiento runs, as that is how it finds the order
      // line to raise. Nothing here changes CantidadServida directly, which would count the amount
      // twice.
      datos.serviciosRetornables[idMovida] = Id
      return {
        Id: idMovida,
        Articulo,
        Almacen,
        Concepto,
        TipoMovimientoArticRetornable,
        Cantidad,
        EstadoLinea: Estado.Pendiente,
      }
    },
  )
  if (!Lineas.length) rechazar('No hay ninguna cantidad nueva que servir.')
  // Id 0 marks a new movement, so nothing is deleted first.
  return guardarMovimiento(datos, {
    Id: 0,
    Lineas,
    Fecha: enDias(0, '00:00'),
    FechaSalida: enHoraLocal(salida),
    FechaLlegada: enHoraLocal(llegada),
    CuentaInvenRetornable: pedido.CuentaInventarioRetornable,
    Acreedor: pedido.Acreedor,
    Matricula: pedido.Matricula,
    NombreConductor: '',
    Observaciones: '',
  })
}
