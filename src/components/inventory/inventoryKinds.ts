/*
 * Supplies the searches behind an inventory count: for warehouses, locations, families, articles
 * and logistic units, within the current enterprise group. The find functions call the services;
 * the count kinds spread a shared search kind and put their own `source` after it, so that theirs
 * applies. A kind that is given a warehouse, family or location keeps it, so it has to be built
 * anew when that choice changes. The group is read at each search.
 */
import type { Almacen } from '@tillora/common/entorno'
import type { Articulo, FamiliaArticulo } from '@tillora/common/traceability/articulo'
import type { Ubicacion } from '@tillora/common/traceability/ubicacion'
import { filtroOf } from '@/components/common/search/searchKind'
import {
  almacenKind,
  articuloKind,
  familiaKind,
  ubicacionKind,
  unidadLogisticaKind,
} from '@/components/common/search/sharedKinds'
import { t } from '@/js/i18n'
import {
  callArticulosXFamilia,
  callArticulosXUbicacion,
  callUnidadesParaRecuento,
} from '@/js/services/inventory/procedures'
import {
  callFetchWarehousesForEnterpriseGroupsAndLocations,
  callUbicacionesXAlmacen,
} from '@/js/services/masterData/lookups'
import { callFamiliasArticuloXIdGrupoEmpresarialXArticulo } from '@/js/services/traceability/procedimientos/maestros'
import { idGrupo } from '@/js/stores/entorno'

/** For procedures that give their whole list for an empty filter. */
const filtroOrAll = (text: string, isScanned = false) => text && filtroOf(text, isScanned)

export const findAlmacenes = (by: { filter?: string; locationIds?: number[] }) =>
  callFetchWarehousesForEnterpriseGroupsAndLocations({ ...by, enterpriseGroupIds: [idGrupo()] })

export const findFamiliasOf = ({ Id }: Articulo) =>
  callFamiliasArticuloXIdGrupoEmpresarialXArticulo('', idGrupo(), Id)

/**
 * A family takes precedence: the location is then left out of the search, and it narrows the
 * result only when `familia` is null.
 */
export const findArticulos = (
  filtro: string,
  familia: FamiliaArticulo | null,
  ubicacion?: Ubicacion | null,
) =>
  familia
    ? callArticulosXFamilia(filtro, idGrupo(), familia.Id)
    : callArticulosXUbicacion(filtro, idGrupo(), ubicacion?.Id ?? '')

/** In every family, also when one is left from the article before. */
export const findArticuloOfCode = (code: string, ubicacion?: Ubicacion | null) =>
  findArticulos(filtroOf(code, true), null, ubicacion)

/**
 * False as long as no family is chosen, even for an article that has none.
 */
export const isOfFamilia = ({ Familia }: Articulo, familia: FamiliaArticulo | null) =>
  !!familia && familia.Id === Familia?.Id

/**
 * The prefix tells the procedure what the text is: a scanned 123 goes out as barcode:123, a typed
 * one as numeroserie:123.
 */
export const findUnidades = (text: string, isScanned: boolean) =>
  callUnidadesParaRecuento((isScanned ? 'barcode:' : 'numeroserie:') + text, idGrupo())

export const countAlmacenKind = () => ({
  ...almacenKind(),
  source: (text: string) => findAlmacenes({ filter: filtroOrAll(text) }),
})

export const countUbicacionKind = (almacen: Almacen | null) => ({
  ...ubicacionKind(),
  source: (text: string, isScanned: boolean) =>
    callUbicacionesXAlmacen(filtroOrAll(text, isScanned), idGrupo(), almacen?.Id ?? ''),
})

export const countFamiliaKind = () => ({
  ...familiaKind(),
  title: t('searchEntity.articleFamily.title.articleFamily'),
  source: (text: string) => callFamiliasArticuloXIdGrupoEmpresarialXArticulo(filtroOrAll(text), idGrupo()),
})

export const countArticuloKind = (familia: FamiliaArticulo | null, ubicacion?: Ubicacion | null) => ({
  ...articuloKind(),
  placeholder: t('searchEntity.article.placeholder.searchByArticles'),
  // Typed text stays within the chosen family, but a scanned code is first sought across families.
  // With family 4 and location 9 it is looked up in location 9, and if that gives nothing, in
  // family 4 without the location.
  async source(text: string, isScanned: boolean) {
    if (!isScanned) return findArticulos(filtroOrAll(text), familia, ubicacion)
    const found = await findArticuloOfCode(text, ubicacion)
    // The location may have none of it yet.
    return found.length || !familia || !ubicacion ? found : findArticulos(filtroOf(text, true), familia)
  },
})

export const countUnidadKind = () => ({
  ...unidadLogisticaKind(),
  shown: ['Codigo', 'Nombre'] as const,
  source: findUnidades,
})
