import type { Respuesta } from '@tillora/common/respuesta'
import type {
  MovimientoPendiente,
  ResultadoCambioUbicacion,
  Ubicacion,
} from '@tillora/common/traceability/ubicacion'
import { ApiModule, resource } from '@/js/services/api'
import type { Once } from '@/js/services/once'
import { type Ids } from './resources'

const ubicaciones = resource(`${ApiModule.Warehouse}/Ubicaciones`)

/** A stock line as it was read, with the quantity to move. */
type ExistenciaToMove = { Cantidad: number }

export const callObtenerUbicaciones = () => ubicaciones.get<Respuesta<Ubicacion[]>>('/Ubicaciones')

export const callObtenerUbicacionPorCodigo = (codigo: string) =>
  ubicaciones.get<Respuesta<Ubicacion | Ubicacion[]>>('/UbicacionPorCodigo', { codigo })

/** Moves all the pallets in one request; the reply judges them one by one. */
export const callCambiarUbicacion = (idsArticulosNumerosSerie: Ids, idUbicacionDestino: number) =>
  ubicaciones.get<Respuesta<ResultadoCambioUbicacion[]>>('/CambiarUbicacion', {
    idsArticulosNumerosSerie,
    idUbicacionDestino,
  })

/** Here a refusal holds the results, in its `Mensaje`. */
export const callSincronizarMovimientosCambioUbicacion = (movimientos: MovimientoPendiente[]) =>
  ubicaciones.post<Respuesta<ResultadoCambioUbicacion[]>>(
    '/SincronizarMovimientosCambioUbicacion',
    {},
    movimientos,
  )

export const callMovimientoMercanciaCambioUbicacion = (
  existencias: ExistenciaToMove[],
  IdLocationDestination: number,
  idContentUnitDestination: number,
) =>
  ubicaciones.post<Once<Respuesta>>(
    '/MovementMerchandiseChangeLocation',
    { IdLocationDestination, idContentUnitDestination },
    existencias,
  )

/** `idNewPaleDestination` is the article of the new pallet's type. */
export const callMovimientoMercanciaConNuevoPale = (
  idNewPaleDestination: number,
  IdLocationDestination: number,
  existencias: ExistenciaToMove[],
) =>
  ubicaciones.post<Once<Respuesta>>(
    '/MovementMerchandiseChangeLocationWithNewLogisticUnit',
    { idNewPaleDestination, IdLocationDestination },
    existencias,
  )
