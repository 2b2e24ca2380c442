/*
 * Looks up what an auction sale is made of, such as sales, articles, batches, brokers, clients,
 * cuts and prices. Every function calls callExecuteSPERP with a procedure name, its parameters
 * built by parametrosSP, and the name of a JSON type. The generic argument only types the rows for
 * the compiler; nothing here checks that it fits the type name passed at run time.
 */
import type { Venta } from '@tillora/common/entorno'
import { parametrosSP, type Fecha } from '@tillora/common/respuesta'
import type {
  ArticuloSubasta,
  CausaSinVender,
  ClienteSubasta,
  Corredor,
  CorteSubasta,
  CorteSubastaGenerico,
  ListinVenta,
  PartidaSubasta,
} from '@tillora/common/sales/subasta'
import type { Articulo } from '@tillora/common/traceability/articulo'
import { callExecuteSPERP } from '@/js/services/procedures'

/**
 * Like the other lookups that take an object, it can be called with none, and absent fields get
 * their defaults. So { auctionCenter: 7 } sends idCentroSubasta 7 and idCampanya 0.
 */
export const callFetchSalesWithoutBlocking = ({ filter = '', auctionCenter = 0, idCampanya = 0 } = {}) =>
  callExecuteSPERP<Venta>(
    'APPTILLORA_VentasXCentroSubastaXCampanya',
    parametrosSP({ filtro: filter, idCentroSubasta: auctionCenter, idCampanya }),
    'Agro.Alhondigas.VentaJSON',
  )

/**
 * The cast on date widens its type, which would otherwise be inferred from null alone and accept
 * no Fecha.
 */
export const callFetchArticlesPerItem = ({
  filter = '',
  user = '',
  idCompany = 0,
  date = null as Fecha | null,
} = {}) =>
  callExecuteSPERP<ArticuloSubasta>(
    'APPTILLORA_ArticulosVentaPDA',
    parametrosSP({ filtro: filter, usuario: user, idEmpresa: idCompany, fecha: date }),
    'Comun.ArticuloJSON',
  )

/**
 * The parameter keys are spelt differently from those of the other lookups, such as Id_Empresa
 * here and idEmpresa above. The business group is a number here, but a string for brokers and
 * clients.
 */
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

/**
 * The permission to sell a batch in several sales is a number, 0 by default, so a boolean has to
 * be converted before the call.
 */
export const callFetchBatchPerItem = ({
  filter = '',
  idWarehouse = 0,
  idSale = 0,
  allowSellMultipleItemsMultipleSales = 0,
  idArticle = 0,
} = {}) =>
  callExecuteSPERP<PartidaSubasta>(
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

/**
 * Defaults replace only undefined: a customerId of null is passed to parametrosSP as null, not as
 * 0.
 */
export const callFetchBrokerPerClient = ({
  filter = '',
  idsBusinessGroup = '',
  user = '',
  customerId = 0 as number | null,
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

/**
 * The counterpart of callFetchBrokerPerClient: it looks up clients and takes the broker as a
 * criterion. A null idBroker stays null, while leaving it out gives 0.
 */
export const callFetchClientPerBrocker = ({
  filter = '',
  idsBusinessGroup = '',
  user = '',
  idBroker = 0 as number | null,
  idCompany = 0,
  date = null as Fecha | null,
  customization = 0,
} = {}) =>
  callExecuteSPERP<ClienteSubasta>(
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

/**
 * Takes one number, although the parameter's name is plural.
 */
export const callCausasSinVender = (idsGrupoEmpresarial: number) =>
  callExecuteSPERP<CausaSinVender>(
    'APPTILLORA_CausasSVXIdGrupoEmpresarial',
    parametrosSP({ idsGrupoEmpresarial }),
    'Agro.Alhondigas.CausaSinVenderJSON',
  )

/**
 * Takes its arguments by position, and idVenta may be undefined but must still be given, since it
 * comes first.
 */
export const callPreciosVenta = (idVenta: number | undefined, idArticulo: number) =>
  callExecuteSPERP<CorteSubasta>(
    'APPTILLORA_PreciosVenta',
    parametrosSP({ idVenta, idArticulo }),
    'Agro.Alhondigas.CorteSubastaJSON',
  )

export const callCortesSubasta = (filtro: string, idsGrupoEmpresarial: number) =>
  callExecuteSPERP<CorteSubastaGenerico>(
    'APPTILLORA_CortesSubastaXIdGrupoEmpresarial',
    parametrosSP({ filtro, idsGrupoEmpresarial }),
    'Agro.Alhondigas.CorteSubastaGenericoJSON',
  )
