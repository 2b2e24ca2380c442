import type { ParteProduccion } from '@tillora/common/production/parte'
import type { RespuestaValidacion } from '@tillora/common/respuesta'
import { ApiModule, asList, resource } from '@/js/services/api'

const { get, post } = resource(ApiModule.Production)

// "Buqueda" is the ERP's spelling.
export const callPartOfProductionText = (cadenaBusqueda: string) =>
  asList(get<ParteProduccion[]>('/ParteProduccionBuqueda', { cadenaBusqueda }))

export const callActiveWorkerProductionPart = (idTrabajador: number) =>
  get<ParteProduccion | ParteProduccion[] | null>('/ParteProduccionXTrabajadorActivo', { idTrabajador })

export const callInitWorkerInterventionInProductionPart = (
  idTrabajador: number,
  idParteProduccion: number,
  idLineaProduccion: number,
) =>
  post<RespuestaValidacion>(
    '/IntervencionTrabajadorXParteProduccionIniciar',
    { idTrabajador, idParteProduccion, idLineaProduccion },
    null,
  )

export const callFinishWorkerInterventionInProductionPart = (idParteProduccionRealTrabajador: number) =>
  post<RespuestaValidacion>(
    '/IntervencionTrabajadorXParteProduccionFinalizar',
    { idParteProduccionRealTrabajador },
    null,
  )
