import type { Respuesta } from '@tillora/common/respuesta'
import type { UnidadContenedora } from '@tillora/common/traceability/pale'
import type {
  EstadoPaleParaPicking,
  FiltroPicking,
  LineaPedidoVentaPicking,
  MovimientoPicking,
  PaleTratadoSinPedido,
  ReservaEliminar,
  ReservaPale,
} from '@tillora/common/traceability/picking'
import { ApiModule, resource } from '@/js/services/api'

const picking = resource(ApiModule.Picking)

export const callObtenerLineasPedidoVentaParaPicking = (filtros: FiltroPicking[]) =>
  picking.get<Respuesta<LineaPedidoVentaPicking[]>>('/LineasPedidoVentaParaPicking', {
    filtros: JSON.stringify(filtros),
  })

export const callObtenerUltimosPalesTraspasadosReprocesadosSinPedido = (
  usuario: string,
  fechaJornada: Date | string,
) =>
  picking.get<Respuesta<unknown, PaleTratadoSinPedido[]>>('/UltimosPalesTraspasadosReprocesadosSinPedido', {
    usuario,
    fechaJornada,
  })

export const callReservasLineasPedidoVentaParaPicking = (idLineaPedidoVenta: number) =>
  picking.get<Respuesta<ReservaPale[]>>('/ReservasLineasPedidoVentaParaPicking', { idLineaPedidoVenta })

export const callConsultarEstadoULParaUsoPicking = (idAns: number) =>
  picking.get<Respuesta<EstadoPaleParaPicking[]>>('/ConsultarEstadoULPicking', { idAns })

/** It is the refusal whose `Mensaje` holds the list of texts. */
export const callGuardarTraspasosYReprocesadosPicking = (
  replanQuantity: boolean,
  infoPicking: MovimientoPicking[],
) =>
  picking.post<Respuesta<string[]>>('/GuardarTraspasosYReprocesadosPicking', { replanQuantity }, infoPicking)

export const callReservarPalesLineaPedido = (idLineaPeidoVenta: number, pales: UnidadContenedora[]) =>
  picking.post<Respuesta>('/ReservarPalesLineaPedido', { idLineaPeidoVenta }, pales)

export const callEliminarReservaDePaleLineaPedidoParaPicking = (
  reservas: ReservaEliminar[],
  deshacerTraspasos: boolean,
) => picking.post<Respuesta>('/EliminarReservaDePaleLineaPedidoParaPicking', { deshacerTraspasos }, reservas)

export const callEliminarMovimientosAlmacenPicking = (idsMovimientos: number[], idUlOrigen: number) =>
  picking.post<Respuesta>('/EliminarMovimientosAlmacenPicking', { idUlOrigen }, idsMovimientos)

export const callImprimirEtiquetaPalePicking = (idPale: number) =>
  picking.get<Respuesta>('/ImprimirEtiquetaPalePicking', { idPale })

export const callImprimirEtiquetaPalePickingSinPedido = (idPale: number) =>
  picking.get<Respuesta>('/ImprimirEtiquetaPalePickingSinPedido', { idPale })
