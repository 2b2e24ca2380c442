/*
 * Covers picking for sales order lines: finding the lines, reserving pallets for them, saving
 * transfers, undoing both and printing labels. Writes that take a list pass it as the third
 * argument of `post`, apart from the scalar parameters in the second. Saving the transfers is
 * typed as `Once`, unlike the other writes here, so its result has to be handled through that
 * wrapper.
 */
import type { Respuesta } from '@tillora/common/respuesta'
import type { UnidadContenedora } from '@tillora/common/traceability/pale'
import type {
  EstadoUnidadLogisticaPicking,
  FiltroPicking,
  LineaPedidoVentaPicking,
  InfoPicking,
  PaleTraspasadoReprocesado,
  ReservaEliminar,
  ReservaLineaPedidoVentaPicking,
  ResultadoPicking,
} from '@tillora/common/traceability/picking'
import { ApiModule, resource } from '@/js/services/api'
import type { Once } from '@/js/services/once'

const picking = resource(ApiModule.Picking)

/**
 * A GET has no place for a list of objects, so the filters travel as one JSON text. An empty list
 * goes as "[]", not as a missing parameter.
 */
export const callObtenerLineasPedidoVentaParaPicking = (filtros: FiltroPicking[]) =>
  picking.get<Respuesta<LineaPedidoVentaPicking[]>>('/LineasPedidoVentaParaPicking', {
    filtros: JSON.stringify(filtros),
  })

/**
 * The rows are the second type argument of `Respuesta`; the first is `unknown`, so they are not
 * where the other queries have them.
 */
export const callObtenerUltimosPalesTraspasadosReprocesadosSinPedido = (
  usuario: string,
  fechaJornada: Date | string,
) =>
  picking.get<Respuesta<unknown, PaleTraspasadoReprocesado[]>>(
    '/UltimosPalesTraspasadosReprocesadosSinPedido',
    {
      usuario,
      fechaJornada,
    },
  )

export const callReservasLineasPedidoVentaParaPicking = (idLineaPedidoVenta: number) =>
  picking.get<Respuesta<ReservaLineaPedidoVentaPicking[]>>('/ReservasLineasPedidoVentaParaPicking', {
    idLineaPedidoVenta,
  })

/**
 * The reply is a list even though one id is asked for.
 */
export const callConsultarEstadoULParaUsoPicking = (idAns: number) =>
  picking.get<Respuesta<EstadoUnidadLogisticaPicking[]>>('/ConsultarEstadoULPicking', { idAns })

/** The `Mensaje` of a refusal is such a list too. */
export const callGuardarTraspasosYReprocesadosPicking = (
  replanQuantity: boolean,
  infoPicking: InfoPicking[],
) =>
  picking.post<Once<Respuesta<ResultadoPicking[]>>>(
    '/GuardarTraspasosYReprocesadosPicking',
    { replanQuantity },
    infoPicking,
  )

/**
 * Takes whole pallets as they were read, not their ids. `idLineaPeidoVenta` is also the key that
 * is sent, so correcting its spelling would change the request.
 */
export const callReservarPalesLineaPedido = (idLineaPeidoVenta: number, pales: UnidadContenedora[]) =>
  picking.post<Respuesta>('/ReservarPalesLineaPedido', { idLineaPeidoVenta }, pales)

/**
 * `deshacerTraspasos` applies to the whole list of reservations; mixed cases need separate calls.
 */
export const callEliminarReservaDePaleLineaPedidoParaPicking = (
  reservas: ReservaEliminar[],
  deshacerTraspasos: boolean,
) => picking.post<Respuesta>('/EliminarReservaDePaleLineaPedidoParaPicking', { deshacerTraspasos }, reservas)

/**
 * One origin unit serves all the movements in the list.
 */
export const callEliminarMovimientosAlmacenPicking = (idsMovimientos: number[], idUlOrigen: number) =>
  picking.post<Respuesta>('/EliminarMovimientosAlmacenPicking', { idUlOrigen }, idsMovimientos)

export const callImprimirEtiquetaPalePicking = (idPale: number) =>
  picking.get<Respuesta>('/ImprimirEtiquetaPalePicking', { idPale })

/**
 * Separate path for a pallet without order; the caller has to know which case it has, since both
 * take the same id.
 */
export const callImprimirEtiquetaPalePickingSinPedido = (idPale: number) =>
  picking.get<Respuesta>('/ImprimirEtiquetaPalePickingSinPedido', { idPale })
