import type {
  LineaPedidoVenta,
  MensajeInformacion,
  PedidoPlanificadoParaPaletizado,
} from '@tillora/common/traceability/pedido'
import type { Casa } from './seeds'
import { fichaDe, kilosPorEnvase, lineaPedidoDe, puntoDe } from './buscar'
import { taraDe } from './existencias'
import { palesSinPlanificar, registroDePlanificacion } from './planificacion'
import type { LineaPedido, Planificacion } from './tipos'

export function pesosDe(casa: Casa, { Id, envasado }: LineaPedido, pales: number) {
  const { Articulo, Envase, Pale, EnvasesPorPale } = envasado
  const neto = EnvasesPorPale * kilosPorEnvase(casa, Articulo.Id, Envase.Id, Id)
  const bruto = neto + EnvasesPorPale * taraDe(casa, Envase) + taraDe(casa, Pale)
  return { PesoNeto: Math.round(neto * pales * 100) / 100, PesoBruto: Math.round(bruto * pales * 100) / 100 }
}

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

const CANTIDAD_CAMBIADA: MensajeInformacion = {
  TextoMensaje: 'Los palés planificados no coinciden con los que quedan pendientes en el pedido.',
  AccionesRequeridas: [
    {
      TextoMensaje: '¿Desea ajustar los palés planificados a la cantidad pendiente del pedido?',
      RutinaEjecucion: 'actualizarCantidadDePalesPlanificadosConLaCantidadActualPendienteDelPedido',
    },
  ],
}

export function comoPedidoPlanificado(
  casa: Casa,
  planificacion: Planificacion,
): PedidoPlanificadoParaPaletizado {
  const linea = lineaPedidoDe(casa, planificacion.idLineaPedido)
  const { PedidoVenta: pedido, envasado, observaciones, idOrdenProduccion } = linea
  const registro = registroDePlanificacion(casa, planificacion)
  const deProduccion = (Id: number) => (idOrdenProduccion ? { Id } : null)
  return {
    IdPedidoVenta: pedido.Id,
    IdLineaPedidoVenta: linea.Id,
    IdPartesProduccionPrevistoSalidaPuntoPaletizado: planificacion.Id,
    Pedido: `${pedido.Serie}-${pedido.Numero}`,
    Orden: planificacion.Orden,
    TipoEstado: registro ? 1 : 0,
    Producto: envasado.Articulo,
    Envase: envasado.Envase,
    Pale: envasado.Pale,
    Marca: envasado.Marca,
    Confeccion: { Codigo: `${envasado.Id}` },
    Lote: { Codigo: linea.lote },
    CantidadPalet: planificacion.CantidadPalet,
    NumeroEnvases: planificacion.CantidadPalet * envasado.EnvasesPorPale,
    Cantidad: planificacion.CantidadPalet,
    CantidadPalesTotalesDeLaLineaPedido: linea.pales,
    CantidadEnvasesPorPalet: envasado.EnvasesPorPale,
    UnidadesPorEnvase: fichaDe(casa, envasado.Envase.Id)?.unidades ?? 1,
    ...pesosDe(casa, linea, linea.pales),
    PaleReabierto: false,
    TipoEnvasadoElementoProduccion: registro?.envasado ?? envasado,
    NombreCliente: pedido.Cliente?.Nombre ?? '',
    AliasCliente: pedido.Cliente?.Alias ?? null,
    ReferenciaPedidoVenta: pedido.Referencia ?? null,
    MensajesInformacion: palesSinPlanificar(casa, linea) ? [CANTIDAD_CAMBIADA] : [],
    Dividido: casa.planificaciones.filter(fila => fila.idLineaPedido === linea.Id).length > 1,
    OrdenProduccion: idOrdenProduccion
      ? { Id: idOrdenProduccion, Serie: 'OP', Numero: idOrdenProduccion }
      : null,
    ParteProduccion: deProduccion(idOrdenProduccion + 10_000),
    ParteProduccionPrevistoSalida: deProduccion(idOrdenProduccion + 20_000),
    ObservacionesPedidoVenta: { Texto: observaciones.pedido },
    ObservacionesLineaPedidoVenta: { Texto: observaciones.linea },
    ObservacionesPorte: { Texto: observaciones.porte },
    PuntoPaletizado: {
      Id: planificacion.idPunto,
      UbicacionPalesProducidos: puntoDe(casa, planificacion.idPunto).UbicacionPalesProducidos,
    },
    DireccionDeEnvio: pedido.DireccionEnvio?.Direccion ?? null,
    FechaSalida: pedido.FechaSalida,
    FechaEntrega: linea.FechaEntrega,
  }
}
