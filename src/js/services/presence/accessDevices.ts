import type { DispositivoAcceso } from '@tillora/common/production/presencia'
import { ApiModule, asList, resource } from '@/js/services/api'

const { get, post } = resource(ApiModule.Presence)

export const callAccessDeviceList = () => asList(get<DispositivoAcceso[]>('/DispositivosAcceso'))

/** Each device carries its new `ActividadProduccion`. */
export const callChangeActivityProductionDevice = (devices: DispositivoAcceso[]) =>
  post<unknown>('/DispositivosAcceso', {}, devices)
