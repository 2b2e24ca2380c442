import { parametrosSP, type Fecha } from '@tillora/common/respuesta'
import type { Corredor, ListinVenta, Venta } from '@tillora/common/sales/subasta'
import type { Cliente } from '@tillora/common/sujetos'
import type { Articulo } from '@tillora/common/traceability/articulo'
import type { Partida } from '@tillora/common/traceability/partida'
import { callExecuteSPERP } from '@/js/services/procedures'

export const callFetchSalesWithoutBlocking = ({ filter = '', auctionCenter = 0, idCampanya = 0 } = {}) =>
  callExecuteSPERP<Venta>(
    'APPTILLORA_VentasXCentroSubastaXCampanya',
    parametrosSP({ filtro: filter, idCentroSubasta: auctionCenter, idCampanya }),
    'Agro.Alhondigas.VentaJSON',
  )

export const callFetchArticlesPerItem = ({
  filter = '',
  user = '',
  idCompany = 0,
  date = null as Fecha | null,
} = {}) =>
  callExecuteSPERP<Articulo>(
    'APPTILLORA_ArticulosVentaPDA',
    parametrosSP({ filtro: filter, usuario: user, idEmpresa: idCompany, fecha: date }),
    'Comun.ArticuloJSON',
  )

export const callFetchArticlesPackaging = ({
  filter = '',
  date = null as Fecha | null,
  idsBusinessGroup = 0,
  idCompany = 0,
} = {}) =>
  callExecuteSPERP<Articulo>(
    'APPTILLORA_BusquedaArticuloEnvase',
    parametrosSP({
      filtro: filter,
      FechaEntorno: date,
      Id_GrupoEmpresarial: idsBusinessGroup,
      Id_Empresa: idCompany,
    }),
    'Comun.ArticuloJSON',
  )

export const callFetchBatchPerItem = ({
  filter = '',
  idWarehouse = 0,
  idSale = 0,
  allowSellMultipleItemsMultipleSales = 0,
  idArticle = 0,
} = {}) =>
  callExecuteSPERP<Partida>(
    'APPTILLORA_PartidasPdtesVenta',
    parametrosSP({
      filtro: filter,
      idAlmacen: idWarehouse,
      idVenta: idSale,
      PermitirVenderPartidasMultiplesVentas: allowSellMultipleItemsMultipleSales,
      idArticulo: idArticle,
    }),
    'PartidaJSON',
  )

export const callFetchBrokerPerClient = ({
  filter = '',
  idsBusinessGroup = '',
  user = '',
  customerId = 0,
  date = null as Fecha | null,
} = {}) =>
  callExecuteSPERP<Corredor>(
    'APPTILLORA_CorredoresXIdGrupoEmpresarialActividad',
    parametrosSP({
      filtro: filter,
      idsGrupoEmpresarial: idsBusinessGroup,
      usuario: user,
      idCliente: customerId,
      fecha: date,
    }),
    'Agro.Alhondigas.CorredorJSON',
  )

export const callFetchClientPerBrocker = ({
  filter = '',
  idsBusinessGroup = '',
  user = '',
  idBroker = 0,
  idCompany = 0,
  date = null as Fecha | null,
  customization = 0,
} = {}) =>
  callExecuteSPERP<Cliente>(
    'APPTILLORA_ClientesSubastasXIdGrupoEmpresarialActividad',
    parametrosSP({
      filtro: filter,
      idsGrupoEmpresarial: idsBusinessGroup,
      usuario: user,
      idCorredor: idBroker,
      idEmpresa: idCompany,
      fecha: date,
      personalizacionExt069: customization,
    }),
    'Comun.ClienteJSON',
  )

/** The listings of the sale that already hold the batch. */
export const callFetchListinsByBatch = ({ saleId = 0, batchId = 0 } = {}) =>
  callExecuteSPERP<ListinVenta>(
    'APPTILLORA_PartidasEnUsoxVenta',
    parametrosSP({ idVenta: saleId, idPartida: batchId }),
    'Agro.Alhondigas.ListinVentaJSON',
  )
