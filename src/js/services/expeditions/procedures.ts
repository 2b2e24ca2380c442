/*
 * Runs ERP procedures about loading orders, delivery notes and addresses. Each call names the
 * procedure, its parameters and a type string that goes with the row type. The keys given to
 * `parametrosSP` come from the argument names, so renaming an argument changes the request.
 * Several pallet ids go as one text: [7, 9] becomes "7,9".
 */
import { parametrosSP } from '@tillora/common/respuesta'
import type { AlbaranVenta, DocumentacionExpedicion, OrdenCarga } from '@tillora/common/sales/expedicion'
import type { Direccion } from '@tillora/common/sujetos'
import { callExecuteSPERP } from '@/js/services/procedures'

export const callOrdenCargaPendienteEnOtroCentro = (idOrden: number) =>
  callExecuteSPERP<OrdenCarga>(
    'APPTILLORA_OrdenCargaPendienteEnOtroCentro',
    parametrosSP({ idOrden }),
    'Almacen.ExpedicionJSON',
  )

/** The delivery notes that hold any of these pallets. */
export const callAlbaranesVentaXNumerosSerie = (idsPales: number[]) =>
  callExecuteSPERP<AlbaranVenta>(
    'APPTILLORA_AlbaranesVentaXNumerosSerie',
    parametrosSP({ idsNumerosSerie: idsPales.join() }),
    'Compras.AlbaranVentaJSON',
  )

/**
 * Gives the same rows as the search by pallets, but starts from the loading order.
 */
export const callAlbaranesVentaXOrdenCarga = (Id_OrdenCarga: number) =>
  callExecuteSPERP<AlbaranVenta>(
    'APPTILLORA_AlbaranesVentaXOrdenCarga',
    parametrosSP({ Id_OrdenCarga }),
    'Compras.AlbaranVentaJSON',
  )

/**
 * Its rows have the type that `callPrintDocumentExpeditionCMR` takes.
 */
export const callDocumentoExpedicionCMRXAlbaran = (Id_AlbaranVenta: number) =>
  callExecuteSPERP<DocumentacionExpedicion>(
    'APPTILLORA_DocumentoExpedicionCMRXAlbaran',
    parametrosSP({ Id_AlbaranVenta }),
    'Compras.DocumentacionExpedicionJSON',
  )

/** Customer "0" is any customer. */
export const callDireccionesParaCMR = (idOrText: number | string, Id_Cliente: number | '0' = '0') =>
  callExecuteSPERP<Direccion>(
    'APPTILLORA_Direcciones',
    parametrosSP({ filtro: `Id:${idOrText}`, Id_Cliente }),
    'DireccionJSON',
  )
