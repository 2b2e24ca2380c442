/*
 * Describes, for the general data of a listing, how each field is searched: its texts, the
 * properties shown and a `source` that turns what is typed into a request. Customer and broker
 * narrow each other, as each kind is built with the other's current choice. The texts are
 * translated when a kind is built, so a kind made earlier keeps its old language.
 */
import type {
  ArticuloSubasta,
  CausaSinVender,
  ClienteSubasta,
  Corredor,
  CorteSubastaGenerico,
} from '@tillora/common/sales/subasta'
import { useParamRef } from '@tillora/params'
import { filtroOf, type SearchKind } from '@/components/common/search/searchKind'
import { t } from '@/js/i18n'
import { callCausasSinVender, callCortesSubasta } from '@/js/services/auctions/lookups'
import { idGrupo } from '@/js/stores/entorno'
import { findArticulos, findClientes, findCorredores, hasToCheckAuthorized } from '../auctionLookups'
import { fullClienteCode } from '../rules/listin'

/** The number of a batch's label that cannot be read may be typed; `onSearch` gets it, or an empty text. */
export const articuloSubastaKind = (onSearch: (barcode: string) => void): SearchKind<ArticuloSubasta> => ({
  title: t('common.article'),
  placeholder: t('alhondiga.auctions.labels.generalOperations.articleSearchBy'),
  searching: t('alhondiga.auctions.labels.generalOperations.articleSearching'),
  cancelled: t('alhondiga.auctions.labels.generalOperations.articleSearchCancel'),
  notFound: t('alhondiga.auctions.labels.generalOperations.articleNotFound'),
  source(text) {
    // Exactly 13 digits count as a label: `1234567890123` is searched as `cb:1234567890123`, while
    // 12 digits go through `filtroOf` like any other text.
    const isLabel = /^\d{13}$/.test(text)
    // Called on every search, before the request: the empty text clears the barcode of an earlier
    // one, which would otherwise stick to an article found by name.
    onSearch(isLabel ? text : '')
    return findArticulos(isLabel ? `cb:${text}` : filtroOf(text))
  },
  shown: ['Nombre'],
  row: ['Nombre', 'Codigo'],
})

/**
 * The prefix is handed on only where authorised persons are checked; elsewhere null stands for
 * none. The parameters are read at each search, not when the kind is built.
 */
function clienteCodeOf(typed: string) {
  const prefix = hasToCheckAuthorized() ? useParamRef('PrefijoCodigosClientes').value : null
  return fullClienteCode(typed, prefix, useParamRef('DigitosNivel6').value)
}

/**
 * The broker is fixed when the kind is built, so another broker needs a new kind. With null,
 * customers are searched without one.
 */
export const clienteSubastaKind = (corredor: Corredor | null): SearchKind<ClienteSubasta> => ({
  title: t('common.customer'),
  placeholder: t('alhondiga.auctions.labels.generalOperations.clientSearchBy'),
  searching: t('alhondiga.auctions.labels.generalOperations.clientSearching'),
  cancelled: t('alhondiga.auctions.labels.generalOperations.clientSearchCancel'),
  notFound: t('alhondiga.auctions.labels.generalOperations.clientNotFound'),
  source: text => findClientes(clienteCodeOf(text), corredor?.Id),
  row: ['Nombre', 'Codigo'],
  options: { inputmode: 'numeric', controlBlur: true },
})

/**
 * The mirror of the customer's kind: the customer given here limits the brokers, and must be given
 * anew when it changes.
 */
export const corredorKind = (cliente: ClienteSubasta | null): SearchKind<Corredor> => ({
  title: t('common.broker'),
  placeholder: t('alhondiga.auctions.labels.generalOperations.brokerSearchBy'),
  searching: t('alhondiga.auctions.labels.generalOperations.brokerSearching'),
  cancelled: t('alhondiga.auctions.labels.generalOperations.brokerSearchCancel'),
  notFound: t('alhondiga.auctions.labels.generalOperations.brokerNotFound'),
  source: text => findCorredores(text, cliente?.Id),
  shown: ['NombreAuxiliar'],
  row: ['NombreAuxiliar', 'Codigo'],
})

/** The first row, with `Id` 0, is for no cause. */
export const causaKind = (): SearchKind<CausaSinVender> => ({
  title: t('alhondiga.auctions.labels.generalOperations.UnsoldCase'),
  placeholder: t('alhondiga.auctions.labels.searchCause'),
  // Takes no text, so every search gives the full list. The row for no cause comes first even when
  // the list is empty, but a failed call rejects the whole, that row included.
  source: async () => [
    { Id: 0, Nombre: t('alhondiga.auctions.labels.generalOperations.causeNone') },
    ...(await callCausasSinVender(idGrupo())),
  ],
  shown: ['Nombre'],
})

export const corteKind = (): SearchKind<CorteSubastaGenerico> => ({
  title: t('alhondiga.auctions.labels.generalOperations.cutTitle'),
  placeholder: t('alhondiga.auctions.labels.generalOperations.cutSearchBy'),
  searching: t('alhondiga.auctions.labels.generalOperations.cutSearching'),
  cancelled: t('alhondiga.auctions.labels.generalOperations.cutSearchCancel'),
  notFound: t('alhondiga.auctions.labels.generalOperations.cutNotFound'),
  // The text goes through `filtroOf` here, because this service is called directly and no look-up
  // adds a prefix on the way.
  source: text => callCortesSubasta(filtroOf(text), idGrupo()),
  shown: ['Nombre'],
})
