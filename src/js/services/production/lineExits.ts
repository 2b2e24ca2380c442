import type { ConId } from '@tillora/common/entidad'
import type { PeticionSalidaAseos } from '@tillora/common/production/presencia'
import type { Fecha, RespuestaValidacion } from '@tillora/common/respuesta'
import type { Trabajador } from '@tillora/common/sujetos'
import { ApiModule, resource } from '@/js/services/api'

const { get, post } = resource(ApiModule.Production)

export const callGetWorkersOutputLine = (idLineaProduccion: number) =>
  get<RespuestaValidacion<PeticionSalidaAseos[]>>('/ObtenerTrabajadoresFueraDeLinea', { idLineaProduccion })

export const callGetRequestWorkersOutputLine = (idLineaProduccion: number) =>
  get<RespuestaValidacion<PeticionSalidaAseos[]>>('/ObtenerTrabajadoresEnColaParaSalidaDeLinea', {
    idLineaProduccion,
  })

export const callRequestLineOutAuthorization = (line: ConId, workers: Trabajador[], fechaMomento: Fecha) =>
  post<RespuestaValidacion>(
    '/PeticionSalidaDeTrabajadorDeLineaParaAseos',
    { idLineaProduccion: line.Id, fechaMomento },
    workers,
  )

export const callAuthorizeOutputWorker = (idLineaProduccion: number, idTrabajador: number) =>
  post<RespuestaValidacion>(
    '/AutorizarSalidaDeTrabajadorDeLineaParaAseos',
    { idLineaProduccion, idTrabajador },
    null,
  )

export const callFinalizeOutputWorker = (
  idLineaProduccion: number,
  idTrabajador: number,
  fechaMomento: Fecha,
) =>
  post<RespuestaValidacion>(
    '/RevocarSalidaDeTrabajadorDeLineaParaAseos',
    { idLineaProduccion, idTrabajador, fechaMomento },
    null,
  )

/** Saves the washroom number of the requests. */
export const callSavePetitionAreaAuthorization = (requests: PeticionSalidaAseos[]) =>
  post<unknown>('/PeticionesSalidaAseos', {}, requests)
