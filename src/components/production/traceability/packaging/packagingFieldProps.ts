/*
 * Builds the props of the search field for one part of a packaging. `packagingFieldProps`
 * translates the texts that `TEXTS` lists for the field, uses the given `buscar` both for the full
 * list and for the search by code, and adds the richer rows of `articleRows` unless the field is a
 * family or a brand.
 */
import type { Articulo } from '@tillora/common/traceability/articulo'
import type { SearchProps, SearchReply } from '@/components/common/search/searchTypes'
import { t } from '@/js/i18n'
import type { PackagingSources } from './packagingSources'

/**
 * Taken from the sources, so a source added there also needs a row in `TEXTS`.
 */
export type PackagingField = keyof PackagingSources

/**
 * The order within a row matters, as the texts are unpacked by position: title, placeholder,
 * searching, cancelled, not found.
 */
const TEXTS = {
  Familia: [
    'searchEntity.articleFamily.title.family',
    'searchEntity.articleFamily.placeholder.selectAFamily',
    'searchEntity.articleFamily.searchText',
    'searchEntity.articleFamily.searchCancellationText',
    'searchEntity.articleFamily.searchNotFoundText',
  ],
  Articulo: [
    'common.product',
    'searchEntity.product.placeholder.selectAProduct',
    'searchEntity.product.searchText',
    'searchEntity.product.searchCancellationText',
    'searchEntity.product.searchNotFoundText',
  ],
  Pale: [
    'common.pallet',
    'searchEntity.pallet.placeholder.palletType',
    'searchEntity.pallet.searchText',
    'searchEntity.pallet.searchCancellationText',
    'searchEntity.pallet.searchNotFoundText',
  ],
  Envase: [
    'common.package',
    'searchEntity.container.placeholder.selectAContainer',
    'searchEntity.container.searchText',
    'searchEntity.container.searchCancellationText',
    'searchEntity.container.searchNotFoundText',
  ],
  Marca: [
    'common.brand',
    'searchEntity.brand.placeholder.selectABrand',
    'searchEntity.brand.searchText',
    'searchEntity.brand.searchCancellationText',
    'searchEntity.brand.searchNotFoundText',
  ],
} as const

const SHOWN = ['Codigo', 'Nombre'] as const

/**
 * Prefixes pair with properties by position, so both arrays must keep the same order. Being a
 * function, it translates the prefixes on each call rather than once at import.
 */
const articleRows = (): SearchProps<Articulo> => ({
  propertyEntityShownListSubtitle: ['Nombre', 'Descripcion'],
  prePropertyEntityShownListSubtitle: [`${t('common.name')}: `, `${t('common.description')}: `],
  searchIn: ['.item-title', '.subtitle0', '.subtitle1'],
})

/** The search field of one part of a packaging. Families and brands have the fields that an article requires. */
export function packagingFieldProps(
  field: PackagingField,
  buscar: (codigo?: string) => Promise<SearchReply<Articulo>>,
): SearchProps<Articulo> {
  const [title, placeholder, searching, cancelled, notFound] = TEXTS[field]
  // The article rows are spread last so that their two subtitles replace the single 'Nombre'. For
  // families and brands the condition is false, and spreading false adds nothing.
  return {
    title: t(title),
    placeholder: t(placeholder),
    searchText: t(searching),
    searchCancellationText: t(cancelled),
    searchNotFoundText: t(notFound),
    // Wrapped so that an argument passed by the caller cannot be taken for a code.
    endPointForList: () => buscar(),
    endPointForCodeSearch: buscar,
    propertyEntityShownInput: SHOWN,
    propertyEntityShownListTitle: 'Codigo',
    propertyEntityShownListSubtitle: 'Nombre',
    autofocusOnDeselection: true,
    autoFocusOnEmptySearchResult: true,
    ...(field !== 'Familia' && field !== 'Marca' && articleRows()),
  }
}
