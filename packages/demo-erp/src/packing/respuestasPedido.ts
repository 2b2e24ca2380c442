/*
 * Turns order lines and plans into the order shapes that callers get back. `comoPedidoPendiente`
 * does the groundwork for pallets that wait on a production line. `comoPedidoPlanificado` finds
 * the order line and register behind a plan, calls it, and then replaces the fields that depend on
 * the point. State, split and messages are worked out from `casa` on each call, so they follow the
 * plans without being stored.
 */
import type {
  LineaPedidoVenta,
  MensajeInformacion,
  PedidoPlanificadoParaPaletizado,
} from '@tillora/common/traceability/pedido'
import type { Casa } from './seeds'
import { fichaDe, kilosPorEnvase, lineaDelPunto, lineaPedidoDe, puntoDe } from './buscar'
import { taraDe } from './existencias'
import { idParteDe, palesSinAsignar, registroDePlanificacion } from './planificacion'
import type { LineaPedido, Planificacion } from './tipos'

/**
 * With 80 containers of 15 kg net and 0.92 kg tare on a 25 kg pallet, one pallet has 1200 net and
 * 1200 + 73.6 + 25 = 1298.6 gross; two have 2400 and 2597.2.
 */
export function pesosDe(casa: Casa, { Id, envasado }: LineaPedido, pales: number) {
  const { Articulo, Envase, Pale, EnvasesPorPale } = envasado
  const neto = EnvasesPorPale * kilosPorEnvase(casa, Articulo.Id, Envase.Id, Id)
  const bruto = neto + EnvasesPorPale * taraDe(casa, Envase) + taraDe(casa, Pale)
  // Rounds after multiplying, so that the rounding error does not grow with the pallets: 3 ×
  // 100.004 gives 300.01, not 300.
  return { PesoNeto: Math.round(neto * pales * 100) / 100, PesoBruto: Math.round(bruto * pales * 100) / 100 }
}

/**
 * The line as it was ordered, whatever has been planned or made of it.
 */
export const comoLineaPedidoVenta = (casa: Casa, linea: LineaPedido): LineaPedidoVenta => ({
  Id: linea.Id,
  Orden: linea.Orden,
  PedidoVenta: linea.PedidoVenta,
  CantidadPales: linea.pales,
  CantidadEnvases: linea.pales * linea.envasado.EnvasesPorPale,
  EnvasesPorPalet: linea.envasado.EnvasesPorPale,
  FechaPrevistaEntrega: linea.FechaEntrega,
  InfoProducto: linea.envasado.Articulo,
  InfoEnvase: linea.envasado.Envase,
  InfoPale: linea.envasado.Pale,
  ...pesosDe(casa, linea, linea.pales),
})

/**
 * One object shared by the responses, so it must not be changed in place. It goes along when
 * `palesSinAsignar` is not 0, in either direction: with 10 ordered, 4 made and none waiting on a
 * line, 5 planned leaves 1 and 7 planned gives -1.
 */
const CANTIDAD_CAMBIADA: MensajeInformacion = {
  TextoMensaje: 'Los palés planificados no coinciden con los que quedan pendientes en el pedido.',
  AccionesRequeridas: [
    {
      TextoMensaje: '¿Desea ajustar los palés planificados a la cantidad pendiente del pedido?',
      RutinaEjecucion: 'actualizarCantidadDePalesPlanificadosConLaCantidadActualPendienteDelPedido',
    },
  ],
}

/** Pallets of an order line that wait for a point of a line. */
export function comoPedidoPendiente(
  casa: Casa,
  linea: LineaPedido,
  idLinea: number,
  pales: number,
): PedidoPlanificadoParaPaletizado {
  const { PedidoVenta: pedido, envasado, observaciones, idOrdenProduccion } = linea
  const parte = idOrdenProduccion ? { Id: idParteDe(linea, idLinea) } : null
  return {
    IdPedidoVenta: pedido.Id,
    IdLineaPedidoVenta: linea.Id,
    IdPartesProduccionPrevistoSalidaPuntoPaletizado: 0,
    Pedido: `${pedido.Serie}-${pedido.Numero}`,
    Orden: linea.Orden,
    TipoEstado: 0,
    Producto: envasado.Articulo,
    Envase: envasado.Envase,
    Pale: envasado.Pale,
    Marca: envasado.Marca,
    Confeccion: { Codigo: `${envasado.Id}` },
    Lote: { Codigo: linea.lote },
    CantidadPalet: pales,
    NumeroEnvases: pales * envasado.EnvasesPorPale,
    Cantidad: pales,
    CantidadPalesTotalesDeLaLineaPedido: linea.pales,
    CantidadEnvasesPorPalet: envasado.EnvasesPorPale,
    UnidadesPorEnvase: fichaDe(casa, envasado.Envase.Id)?.unidades ?? 1,
    ...pesosDe(casa, linea, linea.pales),
    PaleReabierto: false,
    TipoEnvasadoElementoProduccion: envasado,
    NombreCliente: pedido.Cliente?.Nombre ?? '',
    AliasCliente: pedido.Cliente?.Alias ?? null,
    ReferenciaPedidoVenta: pedido.Referencia ?? null,
    MensajesInformacion: palesSinAsignar(casa, linea) ? [CANTIDAD_CAMBIADA] : [],
    Dividido: false,
    Prioridad: linea.prioridad,
    OrdenProduccion: idOrdenProduccion
      ? { Id: idOrdenProduccion, Serie: 'OP', Numero: idOrdenProduccion }
      : null,
    ParteProduccion: parte,
    ParteProduccionPrevistoSalida: parte,
    ObservacionesPedidoVenta: { Texto: observaciones.pedido },
    ObservacionesLineaPedidoVenta: { Texto: observaciones.linea },
    ObservacionesPorte: { Texto: observaciones.porte },
    DireccionDeEnvio: pedido.DireccionEnvio?.Direccion ?? null,
    FechaSalida: pedido.FechaSalida,
    FechaEntrega: linea.FechaEntrega,
  }
}

/**
 * The fields below the spread replace those of the pending order, so they have to follow it. State
 * 1 and the register's packaging need a pallet of this order at the point that was not reopened.
 * `planificar` keeps one row per point and order line, so a second row means another point.
 */
export function comoPedidoPlanificado(
  casa: Casa,
  planificacion: Planificacion,
): PedidoPlanificadoParaPaletizado {
  const linea = lineaPedidoDe(casa, planificacion.idLineaPedido)
  const registro = registroDePlanificacion(casa, planificacion)
  return {
    ...comoPedidoPendiente(
      casa,
      linea,
      lineaDelPunto(casa, planificacion.idPunto).Id,
      planificacion.CantidadPalet,
    ),
    IdPartesProduccionPrevistoSalidaPuntoPaletizado: planificacion.Id,
    TipoEstado: registro ? 1 : 0,
    TipoEnvasadoElementoProduccion: registro?.envasado ?? linea.envasado,
    Dividido: casa.planificaciones.filter(fila => fila.idLineaPedido === linea.Id).length > 1,
    PuntoPaletizado: {
      Id: planificacion.idPunto,
      UbicacionPalesProducidos: puntoDe(casa, planificacion.idPunto).UbicacionPalesProducidos,
    },
  }
}
