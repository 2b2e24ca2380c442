import type { Sujeto, Trabajador } from '@tillora/common/sujetos'
import { ApiModule, asList, resource } from '@/js/services/api'

const { get, post } = resource(ApiModule.Presence)

export const callWorkerList = () => asList(get<Trabajador[]>('/Trabajadores'))

export const callWorkerSearchText = (filtro: string) => asList(get<Trabajador[]>('/Trabajadores', { filtro }))

/** The same subjects, with their `ImagenPerfil`. */
export const callGetPhotosProfileSubjects = (subjects: Sujeto[]) =>
  asList(post<Sujeto[]>('/ObtenerFotosPerfilSujetos', {}, subjects))
