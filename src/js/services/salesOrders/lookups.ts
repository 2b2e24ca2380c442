import { parametrosSP } from '@tillora/common/respuesta'
import type { Divisa, FiltrosPedidoVenta, LoteDeLinea, PedidoVenta } from '@tillora/common/sales/pedidoVenta'
import type { Confeccion } from '@tillora/common/traceability/envasado'
import type { LineaPedidoVenta } from '@tillora/common/traceability/pedido'
import { callExecuteSPERP } from '@/js/services/procedures'

export const callObtenerPedidoVentaFecha = (
  filtros: FiltrosPedidoVenta,
  idCentro: number | undefined,
  idEmpresa: number | undefined,
  idSujetoVendedor: number,
) =>
  callExecuteSPERP<PedidoVenta>(
    'APPTILLORA_ObtenerPedidoVentaFecha',
    parametrosSP({ ...filtros, idCentro, idEmpresa, idSujetoVendedor }),
    'Ventas.PedidoVentaJSON',
  )

export const callLineasPedidoVentaAPPPedidos = (filtro: string, fechaInicio: string, fechaFin: string) =>
  callExecuteSPERP<LineaPedidoVenta>(
    'APPTILLORA_LineasPedidoVentaAPPPedidos',
    parametrosSP({ filtro, fechaInicio, fechaFin }),
    'Ventas.LineaPedidoVentaJSON',
  )

export const callDivisas = () => callExecuteSPERP<Divisa>('APPTILLORA_Divisas', [], 'Comun.DivisaJSON')

export const callConfeccionXIdClienteXIdEmpresa = (
  filtro: string,
  idCliente: number | '',
  idArticulo: number,
  idEmpresa: number,
) =>
  callExecuteSPERP<Confeccion>(
    'APPTILLORA_ConfeccionXIdClienteXIdEmpresa',
    parametrosSP({ filtro, idCliente, idArticulo, idEmpresa, fechaComprobacionBloqueos: new Date() }),
    'Comun.ConfeccionJSON',
  )

export const callLoteLineaXIdGrupoEmpresarial = (filtro: string, idGrupoEmpresarial: number) =>
  callExecuteSPERP<LoteDeLinea>(
    'APPTILLORA_LoteLineaXIdGrupoEmpresarial',
    parametrosSP({ filtro, idsGrupoEmpresarial: `${idGrupoEmpresarial}` }),
    'Almacen.LoteJSON',
  )
