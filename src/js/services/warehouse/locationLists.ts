import type { ElementoRecoleccionPicking, ListaDeUbicacionesParaRecoleccion } from '@tillora/common/almacen'
import type { Respuesta, RespuestaValidacion } from '@tillora/common/respuesta'
import { ApiModule, resource } from '@/js/services/api'

const { post } = resource(ApiModule.Warehouse)

/** A `Mensaje` that is not null means that an overstock document will be printed. */
export const callUpdateQuantityLocationList = (
  idMercanciaListaUbicaciones: number,
  idUbicacionDestino: number,
  idUbicacionPorDefecto: number,
  cantidad: number,
  numeroSerie: string | null,
) =>
  post<Respuesta>(
    '/UbicacionesCompras/ActualizarCantidadMercanciaListaUbicaciones',
    { idMercanciaListaUbicaciones, idUbicacionDestino, idUbicacionPorDefecto, cantidad, numeroSerie },
    null,
  )

/** The reply judges the elements one by one. */
export const callUpdateQuantityPickingList = (elements: ElementoRecoleccionPicking[]) =>
  post<RespuestaValidacion | null>('/UbicacionesVentas/ActualizarCantidades', {}, elements)

export const callGenerateSalesDeliveryNoteFromPickingList = (list: ListaDeUbicacionesParaRecoleccion) =>
  post<Respuesta>('/UbicacionesVentas/GenerarAlbaran', {}, list)
