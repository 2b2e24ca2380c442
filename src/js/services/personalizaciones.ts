import type {
  ConsultaPersonalizacionApp,
  FormularioPersonalizable,
  OperacionesDeEntidad,
  OperacionPersonalizada,
} from '@tillora/common/personalizacion'
import type { Respuesta } from '@tillora/common/respuesta'
import { ApiModule, resource } from './api'

const { get, post } = resource(`${ApiModule.Apps}/personalizaciones`)

export const callObtenerOperacionesPersonalizadas = () =>
  get<Respuesta<FormularioPersonalizable[]>>('/ObtenerOperacionesPersonalizadas')

export const callObtenerOperacionesPersonalizadasEntidad = (consulta: ConsultaPersonalizacionApp) =>
  post<Respuesta<OperacionPersonalizada[]>>('/ObtenerOperacionesPersonalizadasEntidad', {}, consulta)

export const callObtenerOperacionesPersonalizadasEntidadMultiple = (
  consultas: ConsultaPersonalizacionApp[],
) =>
  post<Respuesta<OperacionesDeEntidad[]>>('/ObtenerOperacionesPersonalizadasEntidadMultiple', {}, consultas)

/** Each parameter travels as one `parametrosJSON[]`. */
export const callEjecurarAccionPersonalizada = (
  accionEjecucion: unknown,
  parametrosJSON: (string | number)[],
) => post<Respuesta>('/EjecutarAccionPersonalizada', { parametrosJSON }, accionEjecucion)
