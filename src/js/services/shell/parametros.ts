import type { ParametroConfiguracion } from '@tillora/common/parametros'
import { ApiModule, resource } from '@/js/services/api'

export const callGetConfigurationParameters = (parametros: ParametroConfiguracion[]) =>
  resource(ApiModule.Apps).post<ParametroConfiguracion[] | null>(
    '/GetConfigurationParameters',
    undefined,
    parametros,
  )
