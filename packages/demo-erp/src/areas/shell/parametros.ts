import type { ParametroConfiguracion } from '@tillora/common/parametros'
import { post } from '../../route'

export const rutasParametros = [
  post<ParametroConfiguracion[]>('/api/apps/GetConfigurationParameters', ({ body, datos }) =>
    body.map(pedido => ({
      ...pedido,
      Valor: datos.parametros.findLast(({ Codigo }) => Codigo === pedido.Codigo)?.Valor ?? null,
    })),
  ),
]
