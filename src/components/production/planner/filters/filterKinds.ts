/*
 * Builds the search descriptions for the planner's filters by client, product and order reference.
 * The first two start from a shared kind and replace its texts, while references bring their own
 * source. All are functions, so the texts are translated when a filter asks for them.
 */
import { filtroOf, type SearchKind } from '@/components/common/search/searchKind'
import { clienteKind, productoKind } from '@/components/common/search/sharedKinds'
import { t } from '@/js/i18n'
import { callReferenciasPedidosVenta } from '@/js/services/production/planner/planifications'

/**
 * The shared kind must be spread first: later members win, so these texts replace its own and the
 * rest is kept.
 */
export const clientsFilterKind = () => ({
  ...clienteKind(),
  title: t('planner.filters.clients.title'),
  placeholder: t('planner.filters.clients.placeholder'),
  searching: t('planner.filters.clients.searching'),
  cancelled: t('planner.filters.clients.cancelled'),
  notFound: t('planner.filters.clients.notFound'),
})

export const productsFilterKind = () => ({
  ...productoKind(),
  title: t('planner.filters.products.title'),
  placeholder: t('planner.filters.products.placeholder'),
  searching: t('planner.filters.products.searching'),
  cancelled: t('planner.filters.products.cancelled'),
  notFound: t('planner.filters.products.notFound'),
})

/** Only its reference is kept of an order, and so tells whether the field still shows what was found. */
export const asReferencia = (Referencia?: string | null) => ({ Id: Referencia, Referencia })

/**
 * Typed by what asReferencia returns, so a found row has the same shape as one built from a bare
 * reference.
 */
export const referencesFilterKind = (): SearchKind<ReturnType<typeof asReferencia>> => ({
  title: t('planner.filters.references.title'),
  placeholder: t('planner.filters.references.placeholder'),
  searching: t('planner.filters.references.searching'),
  cancelled: t('planner.filters.references.cancelled'),
  notFound: t('planner.filters.references.notFound'),
  // Each order is reduced to its reference, which also serves as its id: "A-17" gives an Id and a
  // Referencia of "A-17".
  source: async text =>
    (await callReferenciasPedidosVenta(filtroOf(text))).map(({ Referencia }) => asReferencia(Referencia)),
  shown: ['Referencia'],
})
