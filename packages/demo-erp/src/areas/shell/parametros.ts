/*
 * Answers a list of requested configuration parameters, each with its stored value.
 */
import type { ParametroConfiguracion } from '@tillora/common/parametros'
import type { IdModulo } from '../../menu'
import { post, rechazar } from '../../route'

/** Components that only a house with this module has. */
const MODULO_DE: Record<string, IdModulo> = {
  Alhondigas: 9632,
  Comercializacion: 7548,
  SectorAgricola: 7548,
}

export const rutasParametros = [
  post<ParametroConfiguracion[]>('/api/apps/GetConfigurationParameters', ({ body, datos }) =>
    body.map(pedido => {
      const modulo = MODULO_DE[pedido.Componente ?? '']
      // One component without its module rejects the whole request. Components outside `MODULO_DE`
      // are not checked.
      if (modulo && !datos.procesos.some(proceso => proceso.modulo === modulo))
        rechazar(`El componente ${pedido.Componente} no está instalado.`)
      // The last row with the code wins; a code without a row gives null.
      return {
        ...pedido,
        Valor: datos.parametros.findLast(({ Codigo }) => Codigo === pedido.Codigo)?.Valor ?? null,
      }
    }),
  ),
]
