import type { TipoEnvasadoElementoProduccion } from '@tillora/common/traceability/envasado'
import type { SalidaDeLinea } from '@tillora/common/traceability/salida'

/** A copy of the output's own packaging, else that of its order line. */
export function envasadoOf({ TipoEnvasado, LineaPedidoVenta: linea }: SalidaDeLinea) {
  if (TipoEnvasado) return { ...TipoEnvasado }
  return (
    linea &&
    ({
      Id: 0,
      Articulo: linea.InfoProducto,
      Envase: linea.InfoEnvase,
      Pale: linea.InfoPale,
      Marca: null,
      EnvasesPorPale: linea.EnvasesPorPalet ?? 0,
    } as TipoEnvasadoElementoProduccion)
  )
}
