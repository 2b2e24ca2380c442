/*
 * Builds the descriptions that search fields work from: translated texts, a source that fetches
 * records and, for some kinds, the property paths to show. Nothing is fetched while a description
 * is built; the source is called later, when a search runs. Sources come in three shapes: one
 * function that takes the text, a pair of list and byCode, or a pair of list and byText. Those
 * that need the company or group read its id inside the function, so each search uses the one
 * current at that moment, even if the description is older. The last two builders give texts and a
 * path but no source.
 */
import type { Almacen } from '@tillora/common/entorno'
import { TipoArticulo } from '@tillora/common/enums'
import type { ActividadProduccion } from '@tillora/common/production/presencia'
import type { Transportista, Vehiculo } from '@tillora/common/sales/expedicion'
import type { Cliente, Direccion, Trabajador } from '@tillora/common/sujetos'
import type { Articulo, FamiliaArticulo, Marca } from '@tillora/common/traceability/articulo'
import type { LineaProduccion } from '@tillora/common/traceability/linea'
import type { Ubicacion } from '@tillora/common/traceability/ubicacion'
import { t } from '@/js/i18n'
import { callGetCarrier, callGetVehicle } from '@/js/services/expeditions/lookups'
import {
  callDireccionesXidSujeto,
  callFetchWarehousesForEnterpriseGroupsAndLocations,
} from '@/js/services/masterData/lookups'
import { callWorkerList, callWorkerSearchText } from '@/js/services/presence/workers'
import {
  callProductionActivityListAuthorized,
  callProductionActivitySearchCode,
} from '@/js/services/production/activities'
import {
  callProductionLineListAuthorized,
  callProductionLineSearchCode,
} from '@/js/services/production/lines'
import {
  callArticulosXTipoArticulo,
  callFamiliasArticuloXIdGrupoEmpresarialXArticulo,
  callFetchClientsXEnterpriseGroup,
  callMarcasXIdGrupoEmpresarial,
} from '@/js/services/traceability/procedimientos/maestros'
import { callObtenerUbicaciones, callObtenerUbicacionPorCodigo } from '@/js/services/traceability/ubicaciones'
import { idEmpresa, idGrupo } from '@/js/stores/entorno'
import { filtroOf, type SearchKind } from './searchKind'

// What several areas search. Functions, so that their texts are in the language of the moment.

/** The company's articles of one type. */
export const articulosSource =
  (tipo: TipoArticulo, materiaPrimaCheck: 0 | 1 = 0) =>
  (text: string) =>
    callArticulosXTipoArticulo(filtroOf(text), tipo, idEmpresa(), materiaPrimaCheck)

/**
 * Both calls are handed over without being run, so their arguments come from the code that
 * searches, and a changed signature must still fit SearchKind. The satisfies check keeps the
 * object's own type, so a caller can see that this kind has no placeholder.
 */
export const lineaKind = () =>
  ({
    title: t('common.productionLine'),
    searching: t('searchEntity.line.searchText'),
    cancelled: t('searchEntity.line.searchCancellationText'),
    notFound: t('searchEntity.line.searchNotFoundText'),
    source: { list: callProductionLineListAuthorized, byCode: callProductionLineSearchCode },
  }) satisfies SearchKind<LineaProduccion>

/**
 * The same pair as for lines, one call for the whole list and one for a code. The text is not
 * passed through filtroOf here, unlike in the sources that are written as functions.
 */
export const actividadKind = () =>
  ({
    title: t('searchEntity.productionActivity.title.productionActivity'),
    placeholder: t('searchEntity.productionActivity.placeholder.productionActivityCode'),
    searching: t('searchEntity.productionActivity.searchText'),
    cancelled: t('searchEntity.productionActivity.searchCancellationText'),
    notFound: t('searchEntity.productionActivity.searchNotFoundText'),
    source: { list: callProductionActivityListAuthorized, byCode: callProductionActivitySearchCode },
  }) satisfies SearchKind<ActividadProduccion>

/** A whole number is one worker's, also when it is part of others', who would open a list at each card. */
async function findWorkers(text: string) {
  // An empty text means the whole list, so the text search is never called without a text.
  if (!text) return callWorkerList()
  const workers = await callWorkerSearchText(text)
  // The comparison is exact and between strings: for "12", workers "12", "112" and "120" shrink to
  // "12" alone, while "012" would not match "12".
  const ofNumber = workers.filter(({ Codigo }) => Codigo === text)
  // With no exact number, as when a name was typed, all the workers found go back, or an empty
  // array if there were none. The length matters to the caller: searchText in useSearch chooses a
  // single match at once, but opens a list for several.
  return ofNumber.length ? ofNumber : workers
}

/**
 * The number comes first in shown and the name first in row, so the order of each array matters. A
 * dotted path reaches into the nested Sujeto.
 */
export const trabajadorKind = () =>
  ({
    title: t('searchEntity.worker.title.workerSearch'),
    placeholder: t('searchEntity.worker.placeholder.numberNameFirstLastName'),
    searching: t('searchEntity.worker.searchText'),
    cancelled: t('searchEntity.worker.searchCancellationText'),
    notFound: t('searchEntity.worker.searchNotFoundText'),
    source: findWorkers,
    shown: ['Codigo', 'Sujeto.NombreSujeto'],
    row: ['Sujeto.NombreSujeto', 'Codigo'],
  }) satisfies SearchKind<Trabajador>

/**
 * The seller is fixed when the kind is built and goes into each of its requests; without an
 * argument 0 is sent. Another seller needs a new kind.
 */
export const clienteKind = (sellerSubjectId = 0) =>
  ({
    title: t('common.customer'),
    searching: t('searchEntity.client.searchText'),
    cancelled: t('searchEntity.client.searchCancellationText'),
    notFound: t('searchEntity.client.searchNotFoundText'),
    // The group goes in as an array of one, because the call takes several.
    source: text =>
      callFetchClientsXEnterpriseGroup({
        filter: filtroOf(text),
        enterpriseGroupIds: [idGrupo()],
        companyId: idEmpresa(),
        sellerSubjectId,
      }),
  }) satisfies SearchKind<Cliente>

/**
 * The subject whose addresses are searched is held by the returned object, so a change of subject
 * needs a new call. An empty string is accepted too and is passed on as it is.
 */
export const direccionKind = (idSujeto: number | '') =>
  ({
    title: t('searchEntity.address.title.clientAddress'),
    placeholder: t('searchEntity.address.placeholder.searchByAddress'),
    searching: t('searchEntity.address.searchText'),
    cancelled: t('searchEntity.address.searchCancellationText'),
    notFound: t('searchEntity.address.searchNotFoundText'),
    source: text => callDireccionesXidSujeto(filtroOf(text), idSujeto),
    shown: ['Nombre'],
    row: ['Nombre', 'Direccion'],
  }) satisfies SearchKind<Direccion>

/**
 * articulosSource runs here once and fixes the article type, with 0 for materiaPrimaCheck; the
 * function it returns does the searching.
 */
export const articuloKind = () =>
  ({
    title: t('common.article'),
    placeholder: t('searchEntity.article.placeholder.searchByNameOrCode'),
    searching: t('searchEntity.article.searchText'),
    cancelled: t('searchEntity.article.searchCancellationText'),
    notFound: t('searchEntity.article.searchNotFoundText'),
    source: articulosSource(TipoArticulo.Producto),
  }) satisfies SearchKind<Articulo>

/**
 * Finds the same records as articuloKind, as both use TipoArticulo.Producto; only the texts
 * differ. A change to one source probably belongs in the other as well.
 */
export const productoKind = () =>
  ({
    title: t('common.product'),
    placeholder: t('searchEntity.product.placeholder.selectAProduct'),
    searching: t('searchEntity.product.searchText'),
    cancelled: t('searchEntity.product.searchCancellationText'),
    notFound: t('searchEntity.product.searchNotFoundText'),
    source: articulosSource(TipoArticulo.Producto),
  }) satisfies SearchKind<Articulo>

export const envaseKind = () =>
  ({
    title: t('common.package'),
    placeholder: t('searchEntity.container.placeholder.selectAContainer'),
    searching: t('searchEntity.container.searchText'),
    cancelled: t('searchEntity.container.searchCancellationText'),
    notFound: t('searchEntity.container.searchNotFoundText'),
    source: articulosSource(TipoArticulo.Envase),
  }) satisfies SearchKind<Articulo>

/**
 * Pallet types are articles too, so the records are of type Articulo and not physical pallets,
 * which unidadLogisticaKind is for.
 */
export const tipoPaleKind = () =>
  ({
    title: t('common.pallet'),
    placeholder: t('searchEntity.pallet.placeholder.palletType'),
    searching: t('searchEntity.pallet.searchText'),
    cancelled: t('searchEntity.pallet.searchCancellationText'),
    notFound: t('searchEntity.pallet.searchNotFoundText'),
    source: articulosSource(TipoArticulo.Palet),
  }) satisfies SearchKind<Articulo>

export const familiaKind = () =>
  ({
    title: t('searchEntity.articleFamily.title.family'),
    placeholder: t('searchEntity.articleFamily.placeholder.selectAFamily'),
    searching: t('searchEntity.articleFamily.searchText'),
    cancelled: t('searchEntity.articleFamily.searchCancellationText'),
    notFound: t('searchEntity.articleFamily.searchNotFoundText'),
    // Families depend on the group alone; the company is not sent.
    source: text => callFamiliasArticuloXIdGrupoEmpresarialXArticulo(filtroOf(text), idGrupo()),
  }) satisfies SearchKind<FamiliaArticulo>

export const marcaKind = () =>
  ({
    title: t('common.brand'),
    placeholder: t('searchEntity.brand.placeholder.selectABrand'),
    searching: t('searchEntity.brand.searchText'),
    cancelled: t('searchEntity.brand.searchCancellationText'),
    notFound: t('searchEntity.brand.searchNotFoundText'),
    source: text => callMarcasXIdGrupoEmpresarial(filtroOf(text), idGrupo()),
  }) satisfies SearchKind<Marca>

export const almacenKind = () =>
  ({
    title: t('searchEntity.warehouse.title.warehouse'),
    searching: t('searchEntity.warehouse.searchText'),
    cancelled: t('searchEntity.warehouse.searchCancellationText'),
    notFound: t('searchEntity.warehouse.searchNotFoundText'),
    // Takes an object like the client search, but without a company, so the group alone narrows
    // the warehouses.
    source: text =>
      callFetchWarehousesForEnterpriseGroupsAndLocations({
        filter: filtroOf(text),
        enterpriseGroupIds: [idGrupo()],
      }),
  }) satisfies SearchKind<Almacen>

export const ubicacionKind = () =>
  ({
    title: t('common.location'),
    searching: t('searchEntity.location.searchText'),
    cancelled: t('searchEntity.location.searchCancellationText'),
    notFound: t('searchEntity.location.searchNotFoundText'),
    source: { list: callObtenerUbicaciones, byCode: callObtenerUbicacionPorCodigo },
  }) satisfies SearchKind<Ubicacion>

/**
 * One call serves both as list and as byText, so it has to work with the arguments of either use.
 * The code appears in row only, not in shown.
 */
export const transportistaKind = () =>
  ({
    title: t('searchEntity.carrier.title.carrier'),
    searching: t('searchEntity.carrier.searchText'),
    cancelled: t('searchEntity.carrier.searchCancellationText'),
    notFound: t('searchEntity.carrier.searchNotFoundText'),
    source: { list: callGetCarrier, byText: callGetCarrier },
    shown: ['Sujeto.NombreSujeto'],
    row: ['Sujeto.NombreSujeto', 'Codigo'],
  }) satisfies SearchKind<Transportista>

/**
 * Again one call for both uses. There is a second path in shown, and no row is given.
 */
export const vehiculoKind = () =>
  ({
    title: t('searchEntity.plate.title.plate'),
    placeholder: t('searchEntity.plate.placeholder.searchByPlate'),
    searching: t('searchEntity.plate.searchText'),
    cancelled: t('searchEntity.plate.searchCancellationText'),
    notFound: t('searchEntity.plate.searchNotFoundText'),
    source: { list: callGetVehicle, byText: callGetVehicle },
    shown: ['Matricula', 'Descripcion'],
  }) satisfies SearchKind<Vehiculo>

// Pallets and serial numbers have no source of their own: each screen finds them in other records.

export const unidadLogisticaKind = () => ({
  title: t('common.logisticsUnit'),
  placeholder: t('searchEntity.logisticUnit.placeholder.searchByLogisticUnit'),
  searching: t('searchEntity.logisticUnit.searchText'),
  cancelled: t('searchEntity.logisticUnit.searchCancellationText'),
  notFound: t('searchEntity.logisticUnit.searchNotFoundText'),
  shown: ['NumeroSerie'] as const,
})

/**
 * The as const keeps the path as a literal; otherwise shown would widen to string[]. It is the
 * same path as in unidadLogisticaKind, so a renamed property has to change in both.
 */
export const numeroSerieKind = () => ({
  title: t('common.serialNumber'),
  placeholder: t('searchEntity.serialNumber.placeholder.serialNumber'),
  searching: t('searchEntity.serialNumber.searchText'),
  cancelled: t('searchEntity.serialNumber.searchCancellationText'),
  notFound: t('searchEntity.serialNumber.searchNotFoundText'),
  shown: ['NumeroSerie'] as const,
})
