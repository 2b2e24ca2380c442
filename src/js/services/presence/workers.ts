import type { Trabajador } from '@tillora/common/sujetos'
import { ApiModule, asList, resource } from '@/js/services/api'

const { get } = resource(ApiModule.Presence)

export const callWorkerList = () => asList(get<Trabajador[]>('/ObtenerTrabajadores'))

export const callWorkerSearchText = (cadenaBusqueda: string) =>
  asList(get<Trabajador[]>('/BuscarTrabajadores', { cadenaBusqueda }))
