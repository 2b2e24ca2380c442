import type { ActividadProduccion } from '@tillora/common/production/presencia'
import type { Fecha } from '@tillora/common/respuesta'
import { ApiModule, asList, resource } from '@/js/services/api'
import { asListOrNone } from '@/js/services/asListOrNone'

const { get } = resource(ApiModule.Production)

export const callProductionActivitySearchCode = (codigo: string) =>
  asListOrNone(get<ActividadProduccion[]>('/ObtenerActividadesProduccionPorCodigo', { codigo }))

export const callProductionActivityListAuthorized = () =>
  asList(get<ActividadProduccion[]>('/ActividadesAutorizadas'))

export const callProductionActivityListXLineAuthorized = (idLineaProduccion: number) =>
  asList(
    get<ActividadProduccion[]>('/ObtenerActividadesProduccionAutorizadasXLineaProduccion', {
      idLineaProduccion,
    }),
  )

export const callGetProductionActivitiesXProductionLineToDate = (
  idLineaProduccion: number,
  fechaMomento: Fecha,
) =>
  asList(
    get<ActividadProduccion[]>('/ObtenerActividadesProduccionXLineaDeProduccionAFecha', {
      idLineaProduccion,
      fechaMomento,
    }),
  )
