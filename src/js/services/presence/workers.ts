import type { TrabajadorAFecha } from '@tillora/common/production/presencia'
import { parametrosSP } from '@tillora/common/respuesta'
import type { Sujeto, Trabajador } from '@tillora/common/sujetos'
import { ApiModule, asList, resource } from '@/js/services/api'
import { asListOrNone } from '@/js/services/asListOrNone'
import { callExecuteSPERP } from '@/js/services/procedures'

const { get, post } = resource(ApiModule.Presence)

export const callWorkerList = () => asList(get<Trabajador[]>('/Trabajadores'))

export const callWorkerSearchText = (filtro: string) => asList(get<Trabajador[]>('/Trabajadores', { filtro }))

/** The same subjects, with their `ImagenPerfil`. */
export const callGetPhotosProfileSubjects = (subjects: Sujeto[]) =>
  asList(post<Sujeto[]>('/ObtenerFotosPerfilSujetos', {}, subjects))

/** `Momento` is "DD/MM/YYYY" and a time of day. */
export const callTrabajadoresAFecha = (
  filtro: string,
  Momento: string,
  idGrupoEmpresarial: number,
  PrefijoTrabajadores: string,
) =>
  callExecuteSPERP<TrabajadorAFecha>(
    'APPTRAZABILIDAD_TrabajadorElementoProduccionAFecha',
    parametrosSP({ filtro, Momento, idGrupoEmpresarial, PrefijoTrabajadores }),
    'TrabajadorJSON',
    asListOrNone,
  )

export const callTrabajadorXTarjeta = (CodigoTarjeta: string) =>
  callExecuteSPERP<Trabajador>(
    'ObtenerTrabajadorXTarjetaAsociadaRFIDNFC',
    parametrosSP({ CodigoTarjeta }),
    'TrabajadorJSON',
    asListOrNone,
  )
