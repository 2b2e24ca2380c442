/*
 * Describes two searches for a warehouse location, one for moving stock and one for picking, which
 * differ in their texts and server call but build their source alike.
 */
import type { Ubicacion } from '@tillora/common/traceability/ubicacion'
import { filtroOf, type SearchKind } from '@/components/common/search/searchKind'
import { ubicacionKind } from '@/components/common/search/sharedKinds'
import { t } from '@/js/i18n'
import { callUbicacionesXAlmacen } from '@/js/services/masterData/lookups'
import { callPickDestinations } from '@/js/services/warehouse/stock'
import { entorno } from '@/js/stores/entorno'

/**
 * Turns a server call into a search source. An empty text is passed on as it is, without
 * `filtroOf`, and the business group is read at each search, so a kind built earlier does not hold
 * an old one.
 */
const source = (call: typeof callPickDestinations) => (text: string, isScanned: boolean) =>
  call(text && filtroOf(text, isScanned), entorno()?.GrupoEmpresarial?.Id)

/**
 * The shared kind is spread first, so that the keys after it win.
 */
export const moveDestinationKind = (): SearchKind<Ubicacion> => ({
  ...ubicacionKind(),
  placeholder: t('searchEntity.location.placeholder.searchByLocation'),
  source: source(callUbicacionesXAlmacen),
  row: ['Nombre', 'Codigo'],
})

export const pickDestinationKind = (): SearchKind<Ubicacion> => ({
  title: t('locationLists.destination.title'),
  placeholder: t('locationLists.destination.placeholder'),
  searching: t('locationLists.destination.placeholder'),
  cancelled: t('locationLists.destination.cancelled'),
  notFound: t('locationLists.destination.notFound'),
  source: source(callPickDestinations),
  minLength: 3,
})
