/*
 * Looks up orders, packagings, articles and formulations by running stored procedures. Each
 * exported function turns its arguments into one procedure's parameters and passes them to
 * callExecuteSPERP with the procedure's name and a result type name. The parameter keys come from
 * the argument names by shorthand, so renaming an argument also renames what is sent.
 */
import { parametrosSP } from '@tillora/common/respuesta'
import type { Formulacion } from '@tillora/common/sales/subasta'
import type { Articulo } from '@tillora/common/traceability/articulo'
import type { Confeccion } from '@tillora/common/traceability/envasado'
import type { PedidoVenta } from '@tillora/common/traceability/pedido'
import { callExecuteSPERP } from '@/js/services/procedures'

export const callBusquedaPedidoEnFirme = (filtro: string, Id_Centro: number, Id_Cliente: number) =>
  callExecuteSPERP<PedidoVenta>(
    'APPTILLORA_BusquedaPedidoVentaClienteEnFirme',
    parametrosSP({ filtro, Id_Centro, Id_Cliente }),
    'Ventas.PedidoVentaJSON',
  )

export const callBusquedaConfeccionCliente = (
  Filtro: string,
  Id_GrupoEmpresarial: number,
  Id_Cliente: number,
  Id_Articulo: number,
  Id_Envase: number,
) =>
  callExecuteSPERP<Confeccion>(
    'APPTILLORA_BusquedaConfeccionCliente',
    parametrosSP({ Filtro, Id_GrupoEmpresarial, Id_Cliente, Id_Articulo, Id_Envase }),
    'Comun.ConfeccionJSON',
  )

/**
 * Curried so that the two article searches, which differ only in the procedure, share one
 * parameter list. The date is taken in the inner function, so it is the moment of the search and
 * not that of loading the module.
 */
const busquedaArticulo =
  (procedure: string) => (Filtro: string, Id_GrupoEmpresarial: number, Id_Empresa: number) =>
    callExecuteSPERP<Articulo>(
      procedure,
      parametrosSP({ Filtro, FechaEntorno: new Date(), Id_GrupoEmpresarial, Id_Empresa }),
      'Comun.ArticuloJSON',
    )

export const callBusquedaArticuloEnvase = busquedaArticulo('APPTILLORA_BusquedaArticuloEnvase')

export const callBusquedaArticuloPalet = busquedaArticulo('APPTILLORA_BusquedaArticuloPalet')

export const callBusquedaFormulacion = (Filtro: string, Id_Empresa: number, Id_Envase: number) =>
  callExecuteSPERP<Formulacion>(
    'APPTILLORA_BusquedaFormulacionArticulo',
    parametrosSP({ Filtro, FechaEntorno: new Date(), Id_Empresa, Id_Envase }),
    'Produccion.ArticuloFormulacionJSON',
  )
