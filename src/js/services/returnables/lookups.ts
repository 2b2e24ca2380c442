import { parametrosSP } from '@tillora/common/respuesta'
import type {
  CuentaInventarioRetornable,
  MovimientoArticRetornables,
  PedidoArticuloRetornable,
} from '@tillora/common/sales/retornables'
import type { Articulo } from '@tillora/common/traceability/articulo'
import { callExecuteSPERP } from '@/js/services/procedures'

/** `Fecha` is "DD/MM/YYYY"; an empty `cuenta` and a null `tipoCuenta` mean all. */
const ofOneDay =
  <Row>(procedure: string, entity: string) =>
  (Fecha: string, cuenta: string, tipoCuenta: number | null, idCentro: number) =>
    callExecuteSPERP<Row>(procedure, parametrosSP({ Fecha, cuenta, tipoCuenta, idCentro }), entity)

export const callPedidosRetornables = ofOneDay<PedidoArticuloRetornable>(
  'APPTILLORA_PedidosArticulosRetornablesXFechaXCuenta',
  'Almacen.PedidoArticuloRetornableJSON',
)

export const callMovimientosRetornables = ofOneDay<MovimientoArticRetornables>(
  'APPTILLORA_MovimientosArticulosRetornablesXFechaXCuenta',
  'Almacen.MovimientoArticRetornablesJSON',
)

export const callCuentasRetornables = (filtro: string, TipoCuenta: number, idGrupoEmpresarial: number) =>
  callExecuteSPERP<CuentaInventarioRetornable>(
    'APPTILLORA_CuentasInventarioRetornableXTipoCuentaXEmpresa',
    parametrosSP({ filtro, TipoCuenta, idGrupoEmpresarial }),
    'Almacen.CuentaInventarioRetornableJSON',
  )

export const callArticulosRetornables = (filtro: string, idGrupoEmpresarial: number) =>
  callExecuteSPERP<Articulo>(
    'APPTILLORA_ArticulosRetornablesXFiltroXTipoMovimientoXEmpresa',
    parametrosSP({ filtro, tipoMovimiento: -1, idGrupoEmpresarial }),
    'Comun.ArticuloJSON',
  )
